// Small look-ups: groups of sales opportunities, settings, exchange rates and phone numbers.
import { own } from '../context.ts'
import { salesGroups } from '../seed/choices.ts'

export default {
  getSalesOpportunityGroups: own(() => salesGroups.map((group) => ({ __typename: 'Group', ...group }))),

  // Settings of the whole company that other programs manage.
  getGeneralSettings: own(({ name }, { store }) =>
    store.all('generalSettings').filter((setting) => name.includes(setting.name)),
  ),

  // The latest rate of each currency, up to `kursDatum` if it is given.
  getWaehrungKurse: own(({ waehrungCode, kursDatum }, { store }) => {
    const known = store
      .all('exchangeRate')
      .filter((row) => !waehrungCode?.length || waehrungCode.includes(row.waehrungCode))
      .filter((row) => !kursDatum || Date.parse(String(row.kursDatum)) <= Date.parse(kursDatum))
      .sort((a, b) => String(b.kursDatum).localeCompare(String(a.kursDatum)))
    return known.filter((row, index) => known.findIndex((one) => one.waehrungCode === row.waehrungCode) === index)
  }),

  getCompleteTelephonenumbers: own(({ sdObjType, sdObjMemberCode, contactCode, userCode }, { store }) => {
    const company = store.get(sdObjType === 'LIEFERANT' ? 'supplier' : 'customer', sdObjMemberCode)
    const person = userCode ? store.get('user', userCode) : store.get('contact', contactCode)
    return [
      {
        central: company?.telefon,
        fax: company?.telefax,
        directDial: withCompany(person?.telefon, company?.telefon),
        mobile: person ? (person.mobilfunk ?? person.mobil) : company?.mobilfunk,
        directFax: withCompany(person?.telefax, company?.telefax),
        privateMobile: person?.mobilPrivat,
        privateTelephone: person?.telefonPrivat,
        others: [],
      },
    ]
  }),
}

/** Completes an extension: "-27" of "07851/99-0" is "07851/99-27". */
const withCompany = (number: unknown, central: unknown) =>
  /^-\d/.test(String(number ?? '')) && central ? String(central).replace(/\s*-\s*\d*$/, '') + number : number
