import type { Plugin } from 'vite'
import { DESK, LANDSCAPE, PHONE } from '../src/lib/phone.ts'

const queries = { phone: PHONE, landscape: LANDSCAPE, desk: DESK }

/** Replaces the names of media queries in style sheets, so that these have the same rule for phones as the scripts. */
export const phoneMedia: Plugin = {
  name: 'phone-media',
  enforce: 'pre',
  transform: (code, id) =>
    id.endsWith('.css')
      ? {
          code: code.replace(/\(--(phone|landscape|desk)\)/g, (_, name: keyof typeof queries) => queries[name]),
          map: null,
        }
      : undefined,
}
