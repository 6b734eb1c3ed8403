// Documents from the offer to the paid invoice. Each is created from the previous one, so that their sums match.
import type { DocumentKind } from '../../src/model/documentKinds.ts'
import { bomPositions, isBom, positionOf, type Terms } from '../articles.ts'
import { addressTexts, paymentTerms } from '../documentHead.ts'
import { headSums, successor } from '../erp.ts'
import { inServerWords } from '../model.ts'
import { documentPdf, nameOfPaper } from '../papers.ts'
import { recalculated } from '../positions.ts'
import type { Row } from '../store.ts'
import { creditNotes, earlierOrders } from './earlierYears.ts'
import { type Kit, plusDays } from './kit.ts'
import { priceGroups } from './partners.ts'
import type { Random } from './random.ts'
import { type Subject, subjectsOf } from './subjects.ts'
import * as texts from './texts.ts'

/** Five flags whose meaning each company defines. */
const statesOf = (number: number) =>
  Object.fromEntries([1, 2, 3, 4, 5].map((place) => [`status${place}`, number % (place + 2) === 0]))

/** The first number of each kind. */
const ranges: Record<DocumentKind, number> = {
  calculation: 10_000,
  offer: 20_000,
  contract: 30_000,
  deliveryNote: 40_000,
  invoice: 50_000,
  demand: 60_000,
  order: 70_000,
  inboundDeliveryNote: 80_000,
}
const kinds = Object.keys(ranges) as DocumentKind[]

/** The texts above and below the positions in German and English. */
const letterTexts = [
  {
    rtfHeadText: '<p>Sehr geehrte Damen und Herren,</p><p>wie besprochen:</p>',
    rtfFooterText: '<p>Wir freuen uns auf die Zusammenarbeit.</p>',
  },
  {
    rtfHeadText: '<p>Dear Sir or Madam,</p><p>as discussed:</p>',
    rtfFooterText: '<p>We look forward to working with you.</p>',
  },
] as const

export function seedTrade(kit: Kit) {
  const { many: howMany, later, workingHours, get, all, day, file, paper, articles } = kit
  const { any, company } = subjectsOf(kit)
  const today = day(0, 0)
  const isPast = (moment: string) => moment < day(0, 23)

  /** The keys of positions are unique across all kinds. */
  const counterOf = (kind: DocumentKind) => {
    let last = (kinds.indexOf(kind) + 1) * 10_000_000
    return () => ++last
  }

  const text = (positionsArt: string, langtext = ''): Row => ({ positionsArt, kurztext: langtext, langtext })
  const rowsOf = (next: () => number, terms: Terms, id: number, values: Row = {}): Row[] => {
    const article = get('article', id)!
    const [whole, ...parts] = isBom(article)
      ? bomPositions(article, 'BOM_STYLE_6', terms, { get, all }, next)
      : [positionOf(article, terms, { get, all })]
    return [{ ...whole, ...values }, ...parts]
  }
  const finished = (next: () => number, rows: Row[]) =>
    recalculated(rows.map((row) => ({ __typename: 'Position', code: next(), posCode: 0, originalCode: 0, ...row })))

  const lines = (r: Random, next: () => number, terms: Terms, count = r.int(1, 7)): Row[] => {
    const goods = Array.from({ length: count }, (): Row[] => {
      const id = r.int(1, Math.min(articles, 400))
      const anzahl = r.chance(0.1) ? r.int(1, 20) / 4 : r.int(1, 20)
      const rabatt = get('article', id)!.rabattfaehig && r.chance(0.2) ? r.pick([2.5, 5, 10]) : 0
      return rowsOf(next, terms, id, { anzahl, rabatt })
    }).flat()
    if (count < 5) return finished(next, goods)
    return finished(next, [
      text('TITEL', 'Lieferung'),
      ...goods,
      text('TITELSUMME', 'Summe Lieferung'),
      text('TEXTZEILE', 'Alle Preise gelten ab Werk.'),
      count > 7 ? text('SEITENUMBRUCH') : text('TEXTZEILE', 'Die Lieferzeit beträgt etwa drei Wochen.'),
    ])
  }

  /** The positions of an offer that contains every kind of row. */
  const everything = (next: () => number, terms: Terms) =>
    finished(next, [
      text('TITEL', 'Förderstrecke Endmontage'),
      ...rowsOf(next, terms, 1, { anzahl: 4 }),
      ...rowsOf(next, terms, 46, { anzahl: 2 }),
      ...rowsOf(next, terms, 7, { anzahl: 250, rabatt: 5 }),
      text('TITELSUMME', 'Summe Förderstrecke Endmontage'),
      text('SEITENUMBRUCH'),
      text('TITEL', 'Montage und Inbetriebnahme'),
      {
        ...text('STANDARD', 'Montage vor Ort durch zwei Monteure'),
        anzahl: 16,
        einheit: 'Std.',
        einzelpreis: 78,
        mwst: 19,
      },
      {
        ...text('STANDARD', 'Fracht frei Baustelle, Entladung mit Kran des Kunden'),
        anzahl: 1,
        einheit: 'Psch.',
        einzelpreis: 420,
        stattGPreis: 'inklusive',
        mwst: 19,
      },
      text('TEXTZEILE', 'Stromanschluss 400 V / 16 A und Druckluft 6 bar bauseits'),
      text('ZWISCHENSUMME', 'Zwischensumme'),
    ])

  const payment = (paymentId: number) => ({ paymentId, ...paymentTerms({ get }, paymentId) })

  const headOf = (r: Random, date: string, subject: Subject) => {
    const delivery = r.chance(0.2) ? company(r, 'KUNDE') : {}
    const billing = r.chance(0.15) ? company(r, 'KUNDE') : {}
    const further = r.chance(0.05) ? company(r, 'KUNDE') : {}
    const address = (place: number, { type, company: id, contact }: Subject) => ({
      [`additionalAddress${place}CompanyType`]: type ?? null,
      [`additionalAddress${place}CompanyId`]: id ?? 0,
      [`additionalAddress${place}ContactId`]: contact ?? 0,
    })
    const userId = r.int(1, 11)
    // Some customers pay in francs, dollars or pounds. Pounds have no exchange rate.
    const currencyId = subject.type === 'KUNDE' && subject.company! % 13 === 0 ? 2 + ((subject.company! / 13) % 3) : 1
    const languageId = currencyId === 1 ? 0 : 1
    return {
      date,
      insertTime: date,
      updateTime: date,
      userId,
      user2Id: r.int(1, 11),
      supervisor: get('user', 1),
      businessPartnerType: subject.type,
      businessPartnerId: subject.company,
      contactId: subject.contact ?? 0,
      projectId: subject.project ?? 0,
      projectProcessId: subject.step ?? 0,
      ...address(1, delivery),
      ...address(2, billing),
      ...address(3, further),
      note: texts.vary(
        r,
        r.pick([
          '{maschine} für {ort}',
          'Ersatzteile {teil}',
          'Erweiterung {ort}',
          'Umbau {maschine}',
          'Wartung {maschine}',
        ]),
      ),
      yourSign: r.pick(['', 'EK-Bö', 'Bestellung 4711']),
      ourSign: get('user', userId)?.zeichen,
      ...letterTexts[languageId],
      currencyId,
      course: [0, 1, 1.05, 0.93, null][currencyId],
      courseDate: date,
      ...payment(r.int(1, 6)),
      deliveryKindId: r.int(1, 3),
      priceGroupId: r.pick(priceGroups),
      languageId,
      costCenterId: r.int(1, 4),
      contractStartDate: plusDays(date, 30),
      validUntilDate: plusDays(date, 30),
      dispositionStart: plusDays(date, 14),
      dispositionEnd: plusDays(date, 28),
      outgoingDeliveryDate: plusDays(date, 35),
      serviceStartDate: plusDays(date, 30),
      serviceEndDate: plusDays(date, 40),
      shopApproved: r.chance(0.1),
      editStatusShopAllowed: r.chance(0.1),
      ...statesOf(r.int(0, 999)),
      isClosed: false,
      frozen: false,
    }
  }

  /** Adds the key, the number and the sums of a document. */
  const finish = (kind: DocumentKind, code: number, head: Record<string, unknown>, positionen: Row[]): Row => {
    const number = ranges[kind] + code
    const addresses = addressTexts(inServerWords(kind, head), { get })
    return {
      code,
      ...addresses,
      // Incoming delivery notes have a language but no key field for it.
      sprache: get('baseDataLanguage', head.languageId as number),
      positionen,
      erpAnhaenge:
        code % 9
          ? []
          : [
              {
                __typename: 'ErpAnhang',
                code,
                dateiname: 'Zeichnung.pdf',
                dateiErweiterung: 'pdf',
                benutzerCode: 1,
                insertTime: head.date,
                fileInfos: file('Zeichnung.pdf', code),
              },
            ],
      ...inServerWords(kind, {
        ...head,
        number,
        contractNumber: String(number),
        contractDate: head.date,
      }),
      ...headSums(kind, positionen),
    }
  }

  /** Adds the PDF. Some open documents have not been printed yet. */
  const withPaper = (kind: DocumentKind, row: Row): Row => {
    const { code, abgeschlossen, eingefroren } = row
    if (Number(code) % 4 === 0 && !abgeschlossen && !eingefroren) return row
    const fileInfos = paper(`${kind}-${code}`, nameOfPaper(kind, row), () => documentPdf(kind, row, kit))
    return { ...row, archivPdf: { __typename: 'ArchivPdf', code, mimeType: 'application/pdf', fileInfos } }
  }
  const documents = (kind: DocumentKind, make: (r: Random) => Row[]) =>
    later(kind, (r) => make(r).map((row) => withPaper(kind, row)))

  const first = (
    kind: DocumentKind,
    count: number,
    more: (r: Random, date: string, code: number) => Record<string, unknown>,
    buys = false,
  ) =>
    documents(kind, (r) => {
      const next = counterOf(kind)
      return workingHours(r, howMany(count)).map((date, index) => {
        const code = index + 1
        const buying = () => ({
          ...company(r, 'LIEFERANT'),
          project: r.chance(0.5) ? r.int(1, all('project').length) : 0,
        })
        const subject = buys ? buying() : any(r, { suppliers: 0 })
        const head = { ...headOf(r, date, subject), ...more(r, date, code) }
        const partner = get('customer', subject.type === 'KUNDE' ? subject.company : 0)
        const terms = { buys, priceGroup: head.priceGroupId, isTaxFree: !!partner && partner.steuer !== 'INLAND' }
        // One offer has 1,000 positions.
        const count = kind === 'offer' && code === 3 ? 1000 : undefined
        const positions = lines(r, next, terms, count)
        return finish(kind, code, head, kind === 'offer' && code === 4 ? everything(next, terms) : positions)
      })
    })

  /** Creates documents from earlier ones, some time later. The latest have no successor yet. */
  const follow = (
    from: DocumentKind,
    kind: DocumentKind,
    wait: number,
    isMade: (row: Row) => boolean,
    more: (row: Row, date: string) => Record<string, unknown>,
  ) =>
    documents(kind, () => {
      const next = counterOf(kind)
      const made = all(from)
        .filter(isMade)
        .map((row) => ({ row, date: plusDays(row.datum, wait + (Number(row.code) % 9)) }))
        .filter(({ date }) => isPast(date))
        .sort((a, b) => (a.date < b.date ? -1 : 1))
        .map(({ row, date }, index) => {
          const { positionen, ...head } = successor(
            from,
            kind,
            row,
            {
              date,
              insertTime: date,
              updateTime: date,
              dispositionStart: plusDays(date, 5),
              dispositionEnd: plusDays(date, 12),
              shopApproved: Number(row.code) % 12 === 0,
              ...statesOf(Number(row.code)),
              isClosed: false,
              frozen: false,
              ...more(row, date),
            },
            next,
          )
          const number = ranges[kind] + index + 1
          return {
            ...head,
            code: index + 1,
            positionen,
            ...inServerWords(kind, { number, contractNumber: String(number), contractDate: date }),
            ...headSums(kind, positionen),
          }
        })
      if (kind === 'contract') return [...made, ...earlierOrders(made, next, today)]
      return kind === 'invoice' ? [...made, ...creditNotes(made, next, today)] : made
    })

  const isOld = (date: string, age: number) => plusDays(date, age) < today
  first('calculation', 80, (r, date) => ({ isClosed: isOld(date, 60), frozen: r.chance(0.2) }))
  first('offer', 350, (_, date, code) => ({
    isClosed: code % 2 === 0 && isOld(date, 20),
    frozen: isOld(date, 120),
    declined: code % 7 === 1 && isOld(date, 60),
  }))
  follow(
    'offer',
    'contract',
    8,
    ({ code }) => Number(code) % 2 === 0,
    (row, date) => ({ isClosed: isOld(date, 40), frozen: isOld(date, 40) || Number(row.code) % 8 === 0 }),
  )
  follow(
    'contract',
    'deliveryNote',
    14,
    ({ code }) => Number(code) % 11 !== 0,
    (_, date) => ({
      isClosed: isOld(date, 10),
      frozen: isOld(date, 2),
      serviceStartDate: plusDays(date, -4),
      serviceEndDate: date,
    }),
  )
  follow(
    'deliveryNote',
    'invoice',
    2,
    () => true,
    (row, date) => ({
      frozen: isOld(date, 3),
      // Some have no cost centre.
      ...(Number(row.code) % 17 === 0 && { costCenterId: 0 }),
      ra: isOld(date, 5),
      bookingDate: isOld(date, 5) ? plusDays(date, 5) : null,
      payableUntil: plusDays(date, Number(row.zahlungsfrist)),
      paid: isOld(date, 35) && (Number(row.code) % 10 > 1 || isOld(date, 300)),
    }),
  )

  first('demand', 120, (_, date) => ({ isClosed: isOld(date, 10), frozen: isOld(date, 30) }), true)
  follow(
    'demand',
    'order',
    2,
    ({ code }) => Number(code) % 6 !== 0,
    (row, date) => ({
      isClosed: isOld(date, 30),
      frozen: isOld(date, 30),
      isConfirmed: Number(row.code) % 3 > 0,
      lieferterminTatsaechlich: plusDays(date, 21),
    }),
  )
  follow(
    'order',
    'inboundDeliveryNote',
    12,
    ({ code }) => Number(code) % 8 !== 0,
    (row, date) => ({
      isClosed: isOld(date, 10),
      frozen: isOld(date, 10),
      deliveryNoteNumber: `LS-${4000 + Number(row.code)}`,
      deliveryDate: date,
    }),
  )
}
