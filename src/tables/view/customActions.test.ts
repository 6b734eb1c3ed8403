import { expect, test } from 'vitest'
import { offeredActions } from './customActions.tsx'
import type { CustomAction } from './types.ts'

const action = (actionKey: string, mode: CustomAction['mode'], sections?: CustomAction['sections']): CustomAction => ({
  actionKey,
  mode,
  sections,
  title: actionKey,
  IconComponent: () => null,
})

const actions = [
  action('new', 'always'),
  action('open', 'oneSelected', ['mobile', 'preview']),
  action('merge', 'someSelected'),
]

test.each([
  { selected: 0, offered: ['new'] },
  { selected: 1, offered: ['new', 'open', 'merge'] },
  { selected: 1, section: 'toolbar', offered: ['new', 'merge'] },
  { selected: 2, offered: ['new', 'merge'] },
  { selected: 2, section: 'toolbar', offered: ['new'] },
  { selected: 2, section: 'selection', offered: ['merge'] },
] as const)('offers the actions that match the selection: %j', ({ selected, offered, ...place }) => {
  const section = 'section' in place ? place.section : undefined
  expect(offeredActions(actions, selected, section).map(({ actionKey }) => actionKey)).toEqual(offered)
})
