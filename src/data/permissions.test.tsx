import { renderHook } from '@testing-library/react'
import { describe, expect, it, vi } from 'vitest'
import { useUser } from '../core/user.tsx'
import { permissionRules, usePermissions } from './permissions.ts'
import { hasUserRight, UserRight } from './rights.ts'

vi.mock('../core/user.tsx', () => ({ useUser: vi.fn() }))

describe('a rights text', () => {
  it.each([
    ['[0100]', [1]],
    ['0100', [1]],
    ['[0200]', [1]],
    ['[]', []],
    ['', []],
    [undefined, []],
    ['1'.repeat(6), [0, 1, 2, 3, 4, 5]],
  ])('the rights text %s grants the positions %o', (text, granted) =>
    expect([-1, 0, 1, 2, 3, 4, 5, 6, 500].filter((code) => hasUserRight(code, text))).toEqual(granted),
  )
})

/** A user with the id 7 and exactly these rights. */
const userWith = (...rights: (keyof typeof UserRight)[]) => ({
  benutzerCode: 7,
  benutzerRechte: `[${Array.from({ length: 634 }, (_, code) => (rights.some((right) => UserRight[right] === code) ? 1 : 0)).join('')}]`,
})
const ownAppointments = userWith('TermineAendernLoeschenEigene')
const allAppointments = userWith('TermineAnlegenAendern')
/** A private appointment of a user with these attendees. */
const privateOf = (userId: number, ...attendees: number[]) => ({
  userId,
  privat: true,
  appointmentAttendeeList: attendees.map((id) => ({ user: { id } })),
})
const ownProjects = userWith('ProjekteAendernLoeschenEigene')
const customers = userWith('KundenNeuAendern', 'KundenAnsprechpartnerNeuAendern')
const nobody = userWith()

it.each([
  ['canEditAppointment', ownAppointments, { userId: 7 }, true],
  ['canEditAppointment', ownAppointments, { userId: 8, user: { id: 7 } }, false],
  ['canEditAppointment', ownAppointments, { user: { id: 7 } }, true],
  ['canEditAppointment', ownAppointments, { userId: null, user: { id: 7 } }, false],
  ['canEditAppointment', ownAppointments, { userId: '7' }, false],
  ['canEditAppointment', ownAppointments, { user: null }, false],
  ['canEditAppointment', ownAppointments, undefined, false],
  ['canEditAppointment', allAppointments, privateOf(8, 7, 8), false],
  ['canEditAppointment', allAppointments, privateOf(7, 8), false],
  ['canEditAppointment', allAppointments, privateOf(7, 7, 8), true],
  ['canEditAppointment', nobody, privateOf(7, 7), false],
  ['canAddAppointment', ownAppointments, undefined, true],
  ['canEditAppointment', allAppointments, undefined, true],
  ['canDeleteAppointment', allAppointments, { userId: 7 }, false],
  ['canAddProject', ownProjects, undefined, true],
  ['canEditProject', ownProjects, { creatorUserId: 7 }, true],
  ['canEditProject', ownProjects, { creatorUserId: 8, creator: { id: 7 } }, false],
  ['canDeleteProject', ownProjects, { creatorUserId: 7 }, false],
  ['canEditTimeTracking', userWith('KostenerfassungNutzen'), undefined, false],
  ['canEditTimeTracking', userWith('KostenerfassungNutzen'), { creator: { id: 7 } }, true],
  ['canAddCustomer', customers, undefined, true],
  ['canDeleteCustomer', customers, undefined, false],
  ['canEditCustomerContact', customers, undefined, true],
  ['canEditContact', customers, { businessPartnerType: 'KUNDE' }, true],
  ['canEditContact', customers, { businessPartnerType: 'LIEFERANT' }, false],
  ['canEditContact', customers, { businessPartnerType: 'PROJEKT' }, false],
  ['canAddInboundInvoice', nobody, undefined, true],
  ['canEditInboundInvoice', userWith('EingangsrechnungNurAnschauen'), undefined, false],
  ['canAddCheckList', nobody, undefined, true],
  ['canConvertOffer', userWith('AngeboteVerdoppeln'), undefined, true],
  ['canConvertCustomer', customers, undefined, false],
  ['canAddSalesOpportunity', userWith('VerkaufschancenNutzen'), undefined, true],
] as const)('%s: case %#', (rule, user, record, allowed) => expect(permissionRules[rule](user, record)).toBe(allowed))

it("returns the signed-in user's permissions by entity, for contacts by the kind of their company", () => {
  vi.mocked(useUser).mockReturnValue(customers as ReturnType<typeof useUser>)
  const report = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { result, rerender } = renderHook(usePermissions)
  const { permissions, untypedPermissions } = result.current
  expect(untypedPermissions('contact', 'customer')).toBe(permissions.contact_customer)
  expect(untypedPermissions('customer', 'supplier').canEdit()).toBe(true)
  expect(untypedPermissions('contact', 'supplier').canAdd()).toBe(false)
  expect(report).not.toHaveBeenCalled()
  expect(untypedPermissions('contact').canAdd()).toBe(false)
  expect(report).toHaveBeenCalledOnce()
  rerender()
  expect(result.current.permissions).toBe(permissions)
  vi.mocked(useUser).mockReturnValue(nobody as ReturnType<typeof useUser>)
  rerender()
  expect(result.current.permissions.customer.canEdit()).toBe(false)
})
