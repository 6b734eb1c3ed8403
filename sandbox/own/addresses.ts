// Places, group trees and other look-ups of the address and contact forms.
import { own } from '../context.ts'
import { groupTrees, places } from '../seed/baseData.ts'
import { seedKit } from '../seed/kit.ts'

/** Returns one page of the texts that match a pattern with "%" as a wildcard. */
function search(texts: string[], pattern: string | null | undefined, size: number | null, page: number | null) {
  const [start = '', ...rest] = (pattern ?? '%').toLowerCase().split('%')
  const end = rest.at(-1) ?? ''
  const found = [...new Set(texts)]
    .filter((text) => {
      const lower = text.toLowerCase()
      return rest.length
        ? lower.startsWith(start) && lower.endsWith(end) && rest.every((part) => lower.includes(part))
        : lower === start
    })
    .sort((a, b) => a.localeCompare(b, 'de'))
  const count = size ?? 100
  return { total: found.length, data: found.slice((page ?? 0) * count, ((page ?? 0) + 1) * count) }
}

/** Extracts an address from the legal notice of a website, in HTML or plain text; null if there is none. */
function readImprint(text: string) {
  const lines = text
    .replace(/<[^>]*>/g, '\n')
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)
  const find = (pattern: RegExp) => lines.map((line) => pattern.exec(line)?.[1]).find(Boolean) ?? null
  const city = lines.findIndex((line) => /^(D-)?\d{5} \S/.test(line))
  if (city < 2) return null
  const [plz, ...ort] = lines[city]!.replace('D-', '').split(' ')
  return {
    __typename: 'LegalNoticeParseResult',
    name: [lines[city - 2], ort.join(' ')].join(', '),
    firma1: lines[city - 2],
    strasse: lines[city - 1],
    plz,
    ort: ort.join(' '),
    staat: 'D',
    telefon: find(/^Tel\S*\s*(.+)/i),
    telefax: find(/^(?:Tele)?fax\S*\s*(.+)/i),
    eMail: find(/(\S+@\S+)/),
    interNet: find(/(www\.\S+)/),
    uSTIDNR: find(/\b(DE\d{9})\b/),
  }
}

export default {
  ...Object.fromEntries(
    Object.entries(groupTrees).map(([field, groups]) => [
      field,
      own(() => groups.map((group) => ({ __typename: 'Group', ...group }))),
    ]),
  ),

  getCities: own(
    'postalCodeFilter String, cityFilter String, querySize Int, queryPage Int',
    ({ postalCodeFilter, cityFilter, querySize, queryPage }) => {
      const codes = new Set(
        search(
          places.map(({ plz }) => plz),
          postalCodeFilter,
          1e6,
          0,
        ).data,
      )
      const cities = places.filter(({ plz }) => codes.has(plz)).map(({ ort }) => ort)
      return search(cities, cityFilter, querySize, queryPage)
    },
  ),
  getPostalCodes: own(
    'postalCodeFilter String, querySize Int, queryPage Int',
    ({ postalCodeFilter, querySize, queryPage }) =>
      search(
        places.map(({ plz }) => plz),
        postalCodeFilter,
        querySize,
        queryPage,
      ),
  ),

  getAbteilungen: own(({ kundenCode, lieferantenCode }, { store }) =>
    store
      .all('department')
      .filter(
        (row) =>
          (!kundenCode || kundenCode.includes(row.kundenCode)) &&
          (!lieferantenCode || lieferantenCode.includes(row.lieferantenCode)),
      ),
  ),

  getBusinesspartnerFromLegalNotice: own(({ legalNotice }) => readImprint(legalNotice)),

  // First name, dot and last name, with the domain of another contact of the company: anna.muster@firma.example.
  suggestContactEMailAddress: own(
    'sdObjType SdObjType, sdObjMemberCode Int, firstname String, lastname String',
    ({ sdObjType, sdObjMemberCode, firstname, lastname }, { store }) => {
      const colleague = store
        .pointing('contact', 'geschaeftspartnerCode', sdObjMemberCode)
        .find((contact) => contact.sdObjType === sdObjType && String(contact.eMail ?? '').includes('@'))
      if (!colleague || !firstname || !lastname) return null
      return `${seedKit.ascii(firstname)}.${seedKit.ascii(lastname)}@${String(colleague.eMail).split('@')[1]}`
    },
  ),
}
