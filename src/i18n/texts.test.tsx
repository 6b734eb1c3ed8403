import { isDeepStrictEqual } from 'node:util'
import { act, render, screen } from '@testing-library/react'
import { beforeEach, expect, it, test } from 'vitest'
import de from './de.json'
import en from './en.json'
import { MarkedText } from './MarkedText.tsx'
import { entityName, findText, preferredLanguage, setLanguage, t, textOf, useT } from './texts.ts'

beforeEach(() => localStorage.clear())

test.each([
  ['the bare key', () => findText('ERROR.SUBFIELDERROR', { count: 1 }), de['ERROR.SUBFIELDERROR']],
  ['the plural for 0', () => findText('ERROR.SUBFIELDERROR', { count: 0 }), '0 fehlerhafte Felder'],
  ['a variant with its plural', () => findText('BIRTHDAYS', { context: 'today', count: 1 }), de.BIRTHDAYS_today],
  ['the plain text where there is no variant', () => findText('COMMON.CUSTOMER', { context: 'x' }), 'Kunde'],
  ['an empty text', () => textOf('ARTICLE_KIND.SHORT', 'NORMAL'), ''],
  ['a value without a text', () => textOf('ERROR', 'NOBODY_KNOWS'), undefined],
  ['no text for a name that every object has', () => findText('constructor'), undefined],
  ['an entity', () => entityName('customer', 2), de['COMMON.CUSTOMER_plural']],
  [
    'a value as it is',
    () => t('ERROR.INVALID_EMAIL_ADDRESS', { email: '<b>$&' }),
    'Die E-Mail-Adresse <b>$& ist ungültig',
  ],
])('finds %s', (_, find, expected) => expect(find()).toBe(expected))

it('changes the language and remembers it', async () => {
  const Name = () => <p>{useT()('COMMON.SUPPLIER')}</p>
  render(<Name />)
  await act(() => setLanguage('en'))
  expect(screen.getByText('Supplier')).toBeDefined()
  expect(preferredLanguage()).toBe('en')
  await act(() => setLanguage('de'))
  expect(screen.getByText('Lieferant')).toBeDefined()
})

it('renders the tags of a text but not those of its values', () => {
  const values = { user: '<strong>Eva</strong>', entity: 'Ticket' }
  const { container } = render(<MarkedText text="NOTIFICATION.USER_MENTIONED_TEXT" values={values} />)
  expect(container.textContent).toContain('<strong>Eva</strong>')
  expect([...container.querySelectorAll('strong')].map((bold) => bold.textContent)).toEqual(['Ticket'])
})

it('has the same placeholders and tags in both languages', () => {
  const marks = (text: string) => new Set([...text.matchAll(/\{\{\s*(\w+)\s*\}\}|<(\w+)>/g)].map(([, a, b]) => a ?? b))
  const english: Record<string, string> = en
  const differing = Object.entries(de).filter(
    ([key, text]) => !isDeepStrictEqual(marks(text), marks(english[key] ?? '')),
  )
  expect(differing).toEqual([])
})
