// There is always a birthday soon: that of a colleague today, of a customer's contact tomorrow, and others later.
import type { Kit } from './kit.ts'

export function seedBirthdays({ day, get, pointing }: Kit) {
  const bornOn = (distance: number, year: number) => `${year}${day(distance, 0).slice(4)}`
  const supplierContact = pointing('contact', 'geschaeftspartnerCode', 1).find(
    ({ sdObjType }) => sdObjType === 'LIEFERANT',
  )
  Object.assign(get('user', 2)!, { geburtsdatum: bornOn(0, 1988) })
  Object.assign(get('contact', 2)!, { geburtsdatum: bornOn(1, 1992) })
  Object.assign(supplierContact!, { geburtsdatum: bornOn(4, 1976) })
  Object.assign(get('user', 7)!, { geburtsdatum: bornOn(40, 1984) })
}
