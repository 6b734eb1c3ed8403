import { expect, test } from 'vitest'
import { entryOf } from './bom.ts'

const set = (slMode: string) => [{ bzObjType: 'ANGEBOT', slMode }]
const silent = { variant: 'BOM_STYLE_4', noShow: true } as const

test.each([
  ['an article', { articleKind: 'NORMAL' }, silent, 'asIs'],
  ['the style set in the article', { slModes: set('NUR_KOMPONENTEN_EINFUEGEN') }, silent, 'BOM_STYLE_2'],
  [
    'a style that is not available yet',
    { slModes: set('STUECKLISTE_WIRD_ZU_ARTIKEL_OHNE_SUB_POSITIONEN_IM_LANGTEXT') },
    silent,
    'refused',
  ],
  ['no style set', { slModes: set('NOT_SELECTED') }, null, 'ask'],
  [
    'a style for other documents',
    { slModes: [{ bzObjType: 'AUFTRAG', slMode: 'NUR_KOMPONENTEN_EINFUEGEN' }] },
    { ...silent, noShow: false },
    'ask',
  ],
  ['the last choice, without being asked', { slModes: [] }, silent, 'BOM_STYLE_4'],
])('%s', (_, article, last, expected) => {
  expect(entryOf({ articleKind: 'STUECKLISTE', ...article }, 'offer', last)).toBe(expected)
})
