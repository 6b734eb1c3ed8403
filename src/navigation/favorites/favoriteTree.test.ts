import { expect, test } from 'vitest'
import { decodeListSettings } from '../../tables/listSettings.ts'
import {
  activeFavorite,
  combineLinks,
  type FavoriteLink,
  type FavoriteTree,
  favoriteLinkTarget,
  favoritesIn,
  nextFolderName,
  placeFavorite,
  removeFavorite,
} from './favoriteTree.ts'

const link = (id: string): FavoriteLink => ({ kind: 'link', id, name: id, href: `/more/${id}` })
const folder = (id: string, ...links: string[]) => ({ kind: 'folder' as const, id, name: id, links: links.map(link) })
const tree: FavoriteTree = [link('a'), folder('F', 'x', 'y'), link('b'), link('c')]

/** Writes a tree as "a F(x y) b c". */
const written = (tree: FavoriteTree) =>
  tree
    .map((item) => (item.kind === 'link' ? item.name : `${item.name}(${item.links.map(({ name }) => name).join(' ')})`))
    .join(' ')
const neu = { name: 'neu', href: '/neu' }

test('leaves out unreadable items', () => {
  const strange = [
    null,
    'a',
    {},
    { kind: 'link', name: 'x' },
    { kind: 'folder', name: 'G' },
    { kind: 'folder', links: [{}] },
  ]
  expect(favoritesIn([...strange, ...tree])).toEqual(tree)
  expect(favoritesIn({ a: 1 })).toEqual([])
})

test.each([
  ['new at the end', neu, {}, 'a F(x y) b c neu'],
  ['new at the start', neu, { index: 0 }, 'neu a F(x y) b c'],
  ['new after another link', neu, { after: 'a' }, 'a neu F(x y) b c'],
  ['new in a folder', neu, { folder: 'F', index: 1 }, 'a F(x neu y) b c'],
  ['new in a deleted folder', neu, { folder: 'G' }, 'a F(x y) b c'],
  ['a group', { name: 'G', links: [neu, neu] }, {}, 'a F(x y) b c G(neu neu)'],
  ['moved to the right', { id: 'a' }, { index: 3 }, 'F(x y) b a c'],
  ['moved to the left', { id: 'c' }, { after: 'a' }, 'a c F(x y) b'],
  ['moved after itself', { id: 'b' }, { after: 'b' }, 'a F(x y) b c'],
  ['moved into a folder', { id: 'b' }, { folder: 'F' }, 'a F(x y b) c'],
  ['moved within a folder', { id: 'x' }, { folder: 'F', index: 2 }, 'a F(y x) b c'],
  ['moved out of a folder', { id: 'x' }, { index: 4 }, 'a F(y) b c x'],
  ['a folder dropped on a folder', { id: 'F' }, { folder: 'F', index: 0 }, 'F(x y) a b c'],
])('%s', (_, given, position, expected) => {
  expect(written(placeFavorite(tree, given, position))).toBe(expected)
})

test('two links become a folder in the place of the target', () => {
  expect(written(combineLinks(tree, 'b', { id: 'x' }))).toBe('a F(y) Neuer Ordner 1(b x) c')
  expect(written(combineLinks(tree, 'c', { id: 'a' }))).toBe('F(x y) b Neuer Ordner 1(c a)')
  expect(combineLinks(tree, 'b', { id: 'b' })).toBe(tree)
  const named = ['Neuer Ordner 2', 'Neuer Ordner 07', 'Neuer Ordner 9a', 'neuer Ordner 9'].map((name) => folder(name))
  expect(nextFolderName([...named, link('Neuer Ordner 12')])).toBe('Neuer Ordner 8')
})

test('removes a link everywhere and keeps its folder', () => {
  expect(
    written(removeFavorite([...tree, folder('G', 'a')], (item) => 'href' in item && item.href === '/more/a')),
  ).toBe('F(x y) b c G()')
})

test('marks the first favourite that matches the page, but not one that only starts with the same letters', () => {
  expect(activeFavorite(tree, '/more/y/details/5')).toEqual({ linkId: 'y', folderId: 'F' })
  expect(activeFavorite(tree, '/more/bb')).toEqual({})
})

test('opens lists that have a date with this and the last year', () => {
  for (const href of ['/more/calendar', '/more/entity/article', '/more/entity/unknown'])
    expect(favoriteLinkTarget(href)).toBe(href)
  const target = favoriteLinkTarget('/more/entity/document(Technische%20Zeichnung)?settings=old&x=1')
  const { pathname, searchParams } = new URL(target, 'http://here')
  expect([pathname, searchParams.get('x')]).toEqual(['/more/entity/document(Technische%20Zeichnung)', '1'])
  const year = new Date().getFullYear()
  const [filter] = decodeListSettings(searchParams.get('settings')!)!.filter!
  expect(filter).toMatchObject({ id: 'date', value: { startDate: expect.stringContaining(`${year - 1}-01-01`) } })
})
