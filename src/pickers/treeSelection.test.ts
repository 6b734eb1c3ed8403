// @vitest-environment node
import { expect, test } from 'vitest'
import { chooseInTree } from './treeSelection.ts'

const leaf = (id: string) => ({ id, label: id })
const tree = [
  { ...leaf('industry'), children: [leaf('machines'), { ...leaf('medicine'), children: [leaf('labs')] }] },
  leaf('trade'),
]

test.each([
  ['choosing a branch chooses everything below it', [], ['industry'], ['machines', 'labs', 'medicine', 'industry']],
  [
    'choosing the last child chooses its branch',
    ['machines'],
    ['machines', 'labs'],
    ['machines', 'labs', 'medicine', 'industry'],
  ],
  [
    'clearing a child clears its branch',
    ['industry', 'machines', 'medicine', 'labs'],
    ['industry', 'medicine', 'labs'],
    ['labs', 'medicine'],
  ],
  [
    'a branch takes all below it away',
    ['industry', 'machines', 'medicine', 'labs', 'trade'],
    ['machines', 'medicine', 'labs', 'trade'],
    ['trade'],
  ],
  ['ids that the tree does not contain are dropped', ['gone'], ['gone', 'trade'], ['trade']],
])('%s', (_, before, after, expected) => {
  expect(chooseInTree(tree, before, after)).toEqual(expected)
})
