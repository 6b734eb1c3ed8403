// @vitest-environment node
import { expect, test } from 'vitest'
import { chooseInTree } from './treeSelection.ts'

const leaf = (id: string) => ({ id, label: id })
const tree = [
  { ...leaf('industry'), children: [leaf('machines'), { ...leaf('medicine'), children: [leaf('labs')] }] },
  leaf('trade'),
]

test.each([
  ['a branch brings all below it', [], ['industry'], ['machines', 'labs', 'medicine', 'industry']],
  [
    'its last part completes a branch',
    ['machines'],
    ['machines', 'labs'],
    ['machines', 'labs', 'medicine', 'industry'],
  ],
  [
    'without a part a branch is not whole',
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
  ['what the tree does not hold is dropped', ['gone'], ['gone', 'trade'], ['trade']],
])('%s', (_, before, after, expected) => {
  expect(chooseInTree(tree, before, after)).toEqual(expected)
})
