import { act, renderHook } from '@testing-library/react'
import { useForm } from 'react-hook-form'
import { expect, test } from 'vitest'
import { createOpenEntries, type OpenEntries } from '../../ui/fields/openEntry.ts'
import { idsOf, useFieldChangeEffects } from './fieldEffects.ts'
import { defineForm } from './form.ts'
import {
  effectsOf,
  idLinksOf,
  linkPartner,
  otherCustomerOf,
  partnerOfProject,
  partnerRules,
  partnerWithContact,
  projectWithStep,
} from './linkedRecords.ts'
import type { FormValues } from './values.ts'

const taskForm = defineForm({ entity: 'task', fields: { ...partnerWithContact, ...projectWithStep }, tabs: [] })
const timeForm = defineForm({ entity: 'timeTracking', fields: { ...projectWithStep }, tabs: [] })

const open = (definition: typeof taskForm, defaultValues: FormValues, openEntries?: OpenEntries) =>
  renderHook(() => {
    const form = useForm({ defaultValues })
    useFieldChangeEffects(effectsOf(definition), form, openEntries)
    return form
  }).result.current

const nobody = { businessPartner: null, contact: null, project: null, projectProcess: null }
const firm = { __typename: 'Kunde', id: 3, mainContact: { id: 8 } }

test('another partner sets their main contact or clears the contact', () => {
  const form = open(taskForm, nobody)
  act(() => form.setValue('businessPartner', linkPartner(firm)))
  expect(form.getValues()).toMatchObject({ businessPartnerId: 3, businessPartnerType: 'KUNDE', contactId: 8 })
  act(() => form.setValue('businessPartner', linkPartner({ __typename: 'Lieferant', id: 3 })))
  expect(form.getValues()).toMatchObject({ businessPartnerType: 'LIEFERANT', contact: null, contactId: 0 })
})

test('a project sets its partner and clears the previous project step', () => {
  const form = open(taskForm, { ...nobody, projectProcess: { id: 5 } })
  act(() => form.setValue('project', { id: 7, customer: firm }))
  expect(form.getValues()).toMatchObject({ projectId: 7, projectProcessId: 0, businessPartnerId: 3, contactId: 8 })

  // A preview saves each choice and reloads the partner with other fields.
  const reloaded = linkPartner({ __typename: 'Kunde', id: 3 })
  act(() => form.reset({ ...form.getValues(), businessPartner: reloaded }))
  // The user first chose the wrong project.
  act(() => form.setValue('project', { id: 9, supplier: { __typename: 'Lieferant', id: 3 } }))
  expect(form.getValues()).toMatchObject({ projectId: 9, businessPartnerType: 'LIEFERANT', contactId: 0 })
  act(() => form.setValue('project', { id: 10 }))
  expect(form.getValues()).toMatchObject({ projectId: 10, businessPartner: null, businessPartnerId: 0 })

  // A partner that the user has chosen stays.
  const target = { name: 'businessPartner', value: linkPartner(firm) }
  act(() => void form.register('businessPartner').onChange({ target, type: 'change' }))
  act(() => form.setValue('project', { id: 11, customer: { ...firm, id: 4 } }))
  expect(form.getValues()).toMatchObject({ projectId: 11, businessPartnerId: 3 })

  const time = open(timeForm, { project: null })
  act(() => time.setValue('project', { id: 7, customer: firm }))
  expect(time.getValues()).toEqual({
    project: expect.anything(),
    projectId: 7,
    projectProcess: null,
    projectProcessId: 0,
  })
})

test('the partner of a stored record follows a corrected project if it is that of the stored one', () => {
  const stored = { ...nobody, businessPartner: linkPartner(firm), project: { id: 7, customer: { id: 3 } } }
  const other = { id: 9, customer: { ...firm, id: 4 } }
  const form = open(taskForm, stored)
  act(() => void form.register('project').onChange({ target: { name: 'project', value: null }, type: 'change' }))
  expect(form.getValues()).toMatchObject({ businessPartner: { id: 3 } })
  // A preview saves this at once.
  act(() => form.reset(form.getValues()))
  act(() => form.setValue('project', other))
  expect(form.getValues()).toMatchObject({ businessPartnerId: 4 })
  act(() => form.setValue('project', { id: 10, customer: null, supplier: null }))
  expect(form.getValues()).toMatchObject({ businessPartner: null, businessPartnerId: 0 })

  const chosen = open(taskForm, { ...stored, project: { id: 7, customer: { id: 5 } } })
  act(() => chosen.setValue('project', other))
  expect(chosen.getValues()).toMatchObject({ projectId: 9, businessPartner: { id: 3 } })
})

test('a project does not replace the typed name of a partner that was not found', () => {
  const openEntries = createOpenEntries()
  const correct = openEntries.add({ name: 'businessPartner', text: 'Hubär Holz' })
  const form = open(taskForm, nobody, openEntries)
  act(() => form.setValue('project', { id: 7, customer: firm }))
  expect(form.getValues()).toMatchObject({ projectId: 7, businessPartner: null })
  correct()
  act(() => form.setValue('project', { id: 8, customer: firm }))
  expect(form.getValues()).toMatchObject({ projectId: 8, businessPartnerId: 3 })
})

test('the contact of the previous partner does not stay below a typed name that was not found', () => {
  const openEntries = createOpenEntries()
  openEntries.add({ name: 'contact', text: 'Hubär' })
  const form = open(taskForm, { ...nobody, contact: { id: 5 } }, openEntries)
  act(() => form.setValue('businessPartner', linkPartner(firm)))
  expect(form.getValues()).toMatchObject({ businessPartnerId: 3, contactId: 8 })
})

test('the rules also apply to partners in other fields, and to fields for customers only', () => {
  const address = partnerRules({
    partner: 'address.businessPartner',
    contact: 'address.contact',
    partnerId: 'addressId',
    contactId: 'addressContactId',
    partnerType: { to: 'addressType', empty: 'KUNDE' },
  })
  const customer = partnerRules({
    partner: 'customer',
    contact: 'customerContact',
    partnerId: 'customerId',
    contactId: 'customerContactId',
  })
  const fields = { id: null }
  const effects = { ...address.effects, ...customer.effects }
  const form = open(
    { ...taskForm, fields, effects, idLinks: { ...address.idLinks, ...customer.idLinks } },
    { address: {} },
  )
  act(() => form.setValue('address.businessPartner', linkPartner({ ...firm, __typename: 'Lieferant' })))
  act(() => form.setValue('customer', firm))
  expect(form.getValues()).toEqual({
    address: expect.anything(),
    addressId: 3,
    addressType: 'LIEFERANT',
    addressContactId: 8,
    customer: firm,
    customerContact: firm.mainContact,
    customerId: 3,
    customerContactId: 8,
  })
  expect(
    partnerOfProject(
      { customer: firm },
      null,
      { values: form.getValues(), chosen: new Set() },
      'address.businessPartner',
    ),
  ).toBeUndefined()
})

test('a new record contains the ids of all its initial records', () => {
  const links = idLinksOf(taskForm)
  expect(idsOf(links, { ...nobody, businessPartner: linkPartner(firm), projectId: 12 })).toEqual({
    businessPartnerId: 3,
    businessPartnerType: 'KUNDE',
    contactId: 0,
    projectProcessId: 0,
  })
})

test('a project belongs to another customer, but not to another supplier', () => {
  const other = { __typename: 'Kunde', id: 4 }
  expect(otherCustomerOf({ customer: other }, linkPartner(firm))).toBe(other)
  expect(otherCustomerOf({ customer: firm }, linkPartner(firm))).toBeUndefined()
  expect(otherCustomerOf({ customer: null }, linkPartner(firm))).toBeUndefined()
  expect(otherCustomerOf({ customer: other }, linkPartner({ __typename: 'Lieferant', id: 3 }))).toBeUndefined()
})
