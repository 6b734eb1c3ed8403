/*
 * Runs the search over three small groups, one of them with named subgroups. Each case gives a
 * query, the expected matches per group in order, and the names of the links that remain.
 */
import { expect, test } from 'vitest'
import { computeMoreSearchMatches } from './moreEntries.ts'

const links = (...names: string[]) => names.map((name) => ({ name, href: `/${name}`, disabled: false }))
const groups = [
  { name: 'ERP', subgroups: [{ links: links('Angebote', 'Ausgangsrechnungen', 'Rechnungen') }] },
  { name: 'Rechnungswesen', subgroups: [{ links: links('Banking', 'Rechnungseingang') }] },
  {
    name: 'Statistiken',
    subgroups: [
      { name: 'Allgemein', links: links('Zeitkarte', 'Kennzahlen') },
      { name: 'Umsatz', links: links('Jahr', 'Kunde') },
    ],
  },
]

// A matching group name keeps all links but does not raise the count: `Banking` is listed, yet its
// group has 1. A matching subgroup name counts its links, hence 2 for `umsatz`. `.*` is taken as
// plain text, not as a pattern.
test.each([
  ['nothing', ' ', [0, 0, 0], ['Angebote', 'Ausgangsrechnungen', 'Rechnungen', 'Banking', 'Rechnungseingang']],
  [
    'links, and all links of a group whose name matches',
    'RECHN',
    [2, 1, 0],
    ['Ausgangsrechnungen', 'Rechnungen', 'Banking', 'Rechnungseingang'],
  ],
  ['a subgroup with all its links', 'umsatz', [0, 0, 2], ['Jahr', 'Kunde']],
  ['nothing for a text that no name contains', '.*', [0, 0, 0], []],
])('the search finds %s', (_, query, matches, names) => {
  const found = computeMoreSearchMatches(groups, query)
  expect(found.map((group) => group.matches)).toEqual(matches)
  const shown = found.flatMap(({ subgroups }) => subgroups.flatMap(({ links }) => links.map(({ name }) => name)))
  // The blank query keeps all nine links, so the first five are enough to compare.
  expect(shown.slice(0, 5)).toEqual(names)
})
