import { expect, test } from 'vitest'
import { clean } from './errorReportingClient.ts'

test.each([
  ['Jörg.Müller@bäckerei-groß.example fehlt', '*** fehlt'],
  ['{"href":"mailto:jörg%40müller.example","id":1}', '{"href":"mailto:***","id":1}'],
  ['{"href":"tel:+49 651 1","id":1}', '{"href":"tel:***","id":1}'],
  ['POST /api/file/inlinemailimage?auth=secret 500', 'POST /api/file/inlinemailimage 500'],
])('a report contains no addresses of people and no query: %s', (text, expected) => {
  expect(clean(text)).toBe(expected)
})
