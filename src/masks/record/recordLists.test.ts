// @vitest-environment node
import { expect, test } from 'vitest'
import { mergeLists, withStoredEntries } from './recordLists.ts'

const [a, b, c] = [
  { id: 1, iban: 'A' },
  { id: 2, iban: 'B' },
  { id: 3, iban: 'C' },
]
const mine = { ...a, iban: 'mine' }
const theirs = { ...a, iban: 'theirs' }
/**
 * Without an id it can only be matched by its content.
 */
const added = { iban: 'new' }

// Each row gives the user's list, the server's list, the list both started from and the expected
// result. In the second row, entry 1 is in the starting list but not in the user's, so the
// server's copy is dropped, while entry 3 is new and stays.
test.each([
  [
    "keeps the user's changes and takes over all others",
    [mine, b],
    [a, { ...b, iban: 'X' }, c],
    [a, b],
    [mine, { ...b, iban: 'X' }, c],
  ],
  ['keeps removed entries removed', [b], [a, b, c], [a, b], [b, c]],
  ['also those that had no id yet', [b], [added, b, c], [added, b], [b, c]],
  ['removes entries that the server no longer has', [a, b, added], [a], [a, b], [a, added]],
  [
    'a saved new entry receives its id, and a later one stays new',
    [a, added, { iban: 'later' }],
    [a, { ...added, id: 9 }],
    [a, added],
    [a, { ...added, id: 9 }, { iban: 'later' }],
  ],
])('%s', (_, here, there, before, list) =>
  expect(mergeLists(here, there, before)).toEqual({ list, isContested: false }),
)

// Both versions of entry 1 differ from the start and from each other; the user's still wins in the
// list.
test('an entry that both sides have changed is contested', () =>
  expect(mergeLists([mine], [theirs], [a])).toEqual({ list: [mine], isContested: true }))

// A null from the server does not rule out a match as long as another value, here the iban,
// agrees. Ids are left out of the comparison, so NEW_1 can become 3.
test.each([
  ['whose company the server does not return', { iban: 'C', companyId: '1' }, { ...c, companyId: null }],
  ['with an id of its own', { id: 'NEW_1', iban: 'C' }, c],
])('a new entry %s is recognised among the stored ones', (_, sent, stored) => {
  const values = { accounts: [a, sent] }
  expect(withStoredEntries(values, values, { accounts: [a, stored] })).toEqual({ accounts: [a, stored] })
})
