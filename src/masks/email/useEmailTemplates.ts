import type { eMailTemplateKinds } from '../../core/settings/catalogue.ts'
import { useDataProvider } from '../../data/useDataProvider.ts'

export type EmailTemplateKind = (typeof eMailTemplateKinds)[number]

/** The fields of a template that a mail needs. */
export const emailTemplateFields = {
  id: null,
  name: null,
  subject: null,
  body: null,
  languageCode: null,
  eMailTemplateKind: null,
  attachmentList: [{ id: null }],
  signature: { id: null, name: null, body: null },
} as const

/** The e-mail templates of some kinds, each in its main language. */
export function useEmailTemplates(kinds: EmailTemplateKind | readonly EmailTemplateKind[]) {
  const { data, pending } = useDataProvider({
    entity: 'eMailTemplate',
    data: emailTemplateFields,
    filter: [{ eMailTemplateKind: { $in: [kinds].flat() } }, { parentId: { $eq: null } }],
    background: true,
  })
  return { templates: data, pending }
}

export type EmailTemplate = ReturnType<typeof useEmailTemplates>['templates'][number]
