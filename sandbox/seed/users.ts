// The users, all with the password "demo".
import { UserRight } from '../../src/data/rights.ts'
import { md5 } from '../sessions.ts'
import { type Kit, seedKit } from './kit.ts'
import { tenantCodes } from './tenants.ts'
import { firstNamesFemale, firstNamesMale, lastNames } from './words.ts'

const rightsOf = (isGranted: (name: string) => boolean) =>
  `[${Array.from({ length: 634 }, (_, place) => Number(isGranted(UserRight[place] ?? ''))).join('')}]`

/** Some rights restrict their owner, for example to read-only access or to their own records. */
const ownOnly = /LoeschenEigene$|NurEigene/
const narrowing = /NurAnschauen|NurWeiterleiten|OhneZeitaenderung|PreiseAusblenden/
const allRights = rightsOf((name) => !ownOnly.test(name) && !narrowing.test(name))

/** Users that tests and demonstrations sign in with. */
const special: Record<
  number,
  { eMail: string; mandanten?: number[]; rechte?: string; mfaMode?: string; ausgeschieden?: boolean }
> = {
  1: { eMail: 'demo@musterwerk.example' },
  2: { eMail: 'kollegin@musterwerk.example' },
  3: { eMail: 'app-code@musterwerk.example', mfaMode: 'TOKEN' },
  4: { eMail: 'ohne-mandant@musterwerk.example', mandanten: [] },
  5: { eMail: 'nur-lesen@musterwerk.example', rechte: `[${'0'.repeat(634)}]` },
  6: { eMail: 'mail-code@musterwerk.example', mfaMode: 'MAIL' },
  7: { eMail: 'ein-mandant@musterwerk.example', mandanten: [1] },
  9: { eMail: 'eigene@musterwerk.example', rechte: rightsOf((name) => ownOnly.test(name)) },
  10: {
    eMail: 'fast-nichts@musterwerk.example',
    rechte: rightsOf((name) => name === 'TelefonateAufgabenNotizenAnlegenAendern'),
  },
  8: { eMail: 'viele-mandanten@musterwerk.example', mandanten: tenantCodes },
  12: { eMail: 'ausgeschieden@musterwerk.example', ausgeschieden: true },
}

/** Travel expenses are paid like incoming invoices, so every user has a supplier record. */
export const supplierOf = (user: number) => 46 + user

export function seedUsers({ r, put, names, get }: Kit) {
  names('userRole', 'Verwaltung', 'Vertrieb', 'Technik')
  const users = put(
    'user',
    seedKit.many(12, (code) => {
      const { vorname, nachname } = personOf(r, code)
      const eMail = special[code]?.eMail ?? `${seedKit.ascii(vorname)}.${seedKit.ascii(nachname)}@musterwerk.example`
      return {
        code,
        vorname,
        nachname,
        eMail,
        anzeigename: `${vorname} ${nachname}`,
        zeichen: vorname.slice(0, 1) + nachname.slice(0, 1),
        anmeldeName: eMail,
        benutzerArt: 'BENUTZER',
        abteilung: r.pick(['Verwaltung', 'Vertrieb', 'Technik']),
        master: code === 1,
        ausgeschieden: special[code]?.ausgeschieden ?? false,
        role: get('userRole', (code % 3) + 1),
        mfaMode: special[code]?.mfaMode ?? 'NORMAL',
        lieferantenCode: supplierOf(code),
        vorgesetzterCode: code === 1 ? null : 1,
        urlaubsgenehmigerCode: 1,
        telefon: `+49 511 1000-${code}`,
      }
    }),
  )
  // Only the sandbox itself uses these fields. They are not part of the schema.
  for (const user of users) {
    const { mandanten = [1, 2], rechte = allRights } = special[user.code as number] ?? {}
    Object.assign(user, { passwordHash: md5('demo'), mandanten, rechte })
  }
}

export function personOf(r: Kit['r'], number: number) {
  const female = number % 2 === 1
  return {
    vorname: r.pick(female ? firstNamesFemale : firstNamesMale),
    nachname: r.pick(lastNames),
    anredeCode: female ? 2 : 1,
  }
}
