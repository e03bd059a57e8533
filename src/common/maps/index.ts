import { defineAsyncComponent } from 'vue'

/** A place on a map. The map's library is large, and few pages show one. */
export const PositionMap = defineAsyncComponent(() => import('./PositionMap.vue'))
