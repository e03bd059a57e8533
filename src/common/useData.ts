import { ref, shallowRef } from 'vue'
import { toast } from '@/host/dialogs'
import { noNetwork, postAjax, type Fields } from './postAjax'

/** What a page shows of one answer: asked for as the page opens, there when it has come. After a failure the page offers TryAgain. */
export function useData<T>(path: string, fields: Fields) {
  const data = shallowRef<T>()
  const failed = ref(false)

  async function load() {
    const answer = await postAjax<T>(path, fields)
    if (answer.ok) data.value = answer.data
    else if (answer.why !== 'stopped') toast(noNetwork)
    failed.value = !answer.ok
  }
  void load()

  return { data, failed }
}
