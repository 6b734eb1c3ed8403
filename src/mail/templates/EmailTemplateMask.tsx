/*
 * Edits a mail template together with its versions in other languages. The main language lives in
 * the top-level form fields, each other one in an entry of `childs`, and a path prefix such as
 * `childs.0.` points the same inputs at either. The language tabs choose that prefix and append an
 * entry when a language is opened for the first time. `read` prepares the loaded texts, and saving
 * goes through `useSaveVersions`, which stores the changed languages before the main one.
 */
import { Fragment, useState } from 'react'
import { useFormContext, useWatch } from 'react-hook-form'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { useT } from '../../i18n/texts.ts'
import { NIL_UUID } from '../../lib/text.ts'
import { DefinedMask } from '../../masks/DefinedMask.tsx'
import { useSignaturePictures } from '../../masks/email/useSignaturePictures.ts'
import { PickerField } from '../../masks/fields/PickerField.tsx'
import { attachment } from '../../masks/files/attachments.tsx'
import { FormSection } from '../../masks/frame/FormSection.tsx'
import { MaskLockProvider } from '../../masks/frame/MaskLockProvider.tsx'
import { useMask } from '../../masks/mask.tsx'
import { fieldsOf } from '../../masks/record/fieldsOf.ts'
import { defineForm, type FormDefinition } from '../../masks/record/form.ts'
import { useFormEvents } from '../../masks/saving/useFormEvents.ts'
import { EntityPickerTab, EntityPickerTabBar } from '../../pickers/EntityPickerTabBar.tsx'
import { EnumPicker } from '../../pickers/EnumPicker.tsx'
import { enumerationText } from '../../pickers/enumerations.tsx'
import { SimpleEntityPicker } from '../../pickers/SimpleEntityPicker.tsx'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import { SafeHtml } from '../../ui/richText/SafeHtml.tsx'
import type { MaskProps } from '../../ui/screens/screens.tsx'
import { SignatureFooter, SignaturePicker } from '../signatures.tsx'
import { BodyField } from './BodyField.tsx'
import css from './EmailTemplateMask.module.css'
import { TextmarkSubjectInput } from './TextmarkSubjectInput.tsx'
import { useSaveVersions } from './useSaveVersions.ts'
import { languagesOf, MAIN_LANGUAGE_CODE, newVersion, pathOf, versionFields, withoutSignature } from './versions.ts'

/**
 * The main language and each entry of `childs` use the same `versionFields`, which is what lets
 * one set of inputs serve both. A field added there is requested for all languages.
 */
const fields = {
  ...versionFields,
  name: null,
  eMailTemplateKind: null,
  templateGroup: { id: null, name: null },
  groupId: null,
  attachmentList: [{ id: null, fileName: null, fileInfos: attachment.fileInfos }],
  childs: [versionFields],
} as const
/**
 * These components suit the fixed names of the shared fields. The language fields have names
 * computed at runtime and therefore use the general `PickerField`.
 */
const { Field, PickerField: KnownPickerField } = fieldsOf(fields)

function GeneralTab() {
  const [language, setLanguage] = useState(MAIN_LANGUAGE_CODE)
  const languages: string = useWatch({ compute: languagesOf })
  // With languages 1 and 2 in `childs`, the text is `1,2`, so language 2 gives `childs.1.` and the
  // subject is bound to `childs.1.subject`. The path is also the key of the fragment below: a
  // switch of language mounts new inputs, so no editor carries its state over to another language.
  const path = pathOf(languages, language) ?? ''
  const kind = useWatch({ name: 'eMailTemplateKind' })
  // Decides which text marks the subject and the body offer. A kind that is still empty counts as
  // `email`.
  const type = kind === 'ERP_OBJECTS' ? 'erp' : 'email'
  return (
    <>
      {/* These fields are shared by all languages, so they can only be edited in the main one. */}
      <MaskLockProvider forceLock={language !== MAIN_LANGUAGE_CODE}>
        <FormSection title="EMAILTEMPLATE.DESCRIPTION">
          <Field name="name" label="COMMON.NAME" layout="wide" />
          <KnownPickerField
            name="templateGroup"
            label="COMMON.GROUP"
            picker={<SimpleEntityPicker entity="eMailTemplateGroup" operationName="GetEmailTemplateGroups" />}
            empty={null}
          />
          <KnownPickerField
            name="eMailTemplateKind"
            label="INPUTS.CONTEXT"
            picker={<EnumPicker of="eMailTemplateKind" only={offeredKinds} />}
            text={(value) => enumerationText('eMailTemplateKind', value)}
            toItem={(id) => (id ? { id } : null)}
            fromItem={({ id }) => id}
          />
        </FormSection>
      </MaskLockProvider>
      <FormSection title="EMAILTEMPLATE.LANGUAGE">
        <LanguageTabs value={language} onChange={setLanguage} />
        <Fragment key={path}>
          <TextmarkSubjectInput name={`${path}subject`} type={type} />
          <PickerField
            name={`${path}signature`}
            label="INPUTS.SIGNATURE"
            picker={<SignaturePicker />}
            footer={<SignatureFooter />}
            empty={null}
          />
          <BodyField name={`${path}body`} type={type} />
          <Signature name={`${path}signature`} />
        </Fragment>
      </FormSection>
    </>
  )
}
/**
 * Must include `KEINE`, which new templates start with, and `ERP_OBJECTS`, which switches the text
 * marks. It is read when the tab renders, so it can stand below the component.
 */
const offeredKinds = ['TICKET', 'APPOINTMENT_NOTIFICATION', 'KEINE', 'ERP_OBJECTS']

/** Shows the selected signature below the text. It can only be edited in its own form. */
function Signature({ name }: { name: string }) {
  // Watches the whole picked record, since the preview needs its body and not just its id. Without
  // a body nothing is shown.
  const signature = useWatch({ name })
  const ownPictures = useSignaturePictures(signature)
  return signature?.body ? <SafeHtml html={signature.body} ownPictures={ownPictures} className={css.signature} /> : null
}

/** The languages of the template. Opening a missing one adds a version in that language. */
function LanguageTabs({ value, onChange }: { value: number; onChange: (language: number) => void }) {
  const t = useT()
  const { isCreateMode } = useMask()
  const { getValues, setValue } = useFormContext()
  const { data: languages } = useDataProvider({
    once: true,
    entity: 'baseDataLanguage',
    operationName: 'GetLanguages',
    data: { id: null, name: null },
  })
  // Reads the values at the moment of the click, so edits made since the last render are kept when
  // `childs` is written back.
  const open = (language: number) => {
    const values = getValues()
    // The main language has the path `''`, not undefined, so it is never added. With only language
    // 1 present, opening 2 appends an entry that gets `childs.1.`; appending leaves the paths of
    // the others as they are. The new entry has no stored counterpart, so a save sends it even if
    // nobody typed anything.
    if (pathOf(languagesOf(values), language) === undefined)
      setValue('childs', [...values.childs, newVersion(values, language)], { shouldDirty: true })
    // Comes after the entry is added, so that the tab finds a path for the language it switches
    // to.
    onChange(language)
  }
  return (
    <div className={css.languages}>
      <EntityPickerTabBar value={value} onChange={open}>
        {languages.map(({ id, name }) => {
          // Another language is saved with the id of the main template as its `parentId`, and
          // before the main one. A template that is still being created has no such id yet.
          const isWaiting = isCreateMode && id !== MAIN_LANGUAGE_CODE
          return (
            <Tooltip key={id} title={isWaiting ? t('EMAILTEMPLATE.SAVE_FIRST') : undefined} activateForDisabled>
              <EntityPickerTab value={id} disabled={isWaiting}>
                {name}
              </EntityPickerTab>
            </Tooltip>
          )
        })}
      </EntityPickerTabBar>
    </div>
  )
}

/**
 * `idLinks` covers the signature of the main language. For the other languages `changedVersions`
 * writes `signaturId` itself, with the same `NIL_UUID` for none.
 */
const templateForm: FormDefinition = defineForm({
  entity: 'eMailTemplate',
  startsIn: 'name',
  fields,
  attachments: 'attachmentList',
  maxAttachmentTotalSize: 50 * 1024 * 1024,
  keepsFileNames: true,
  idLinks: {
    templateGroup: { to: 'groupId', empty: NIL_UUID },
    signature: { to: 'signaturId', empty: NIL_UUID },
  },
  // `childs` must start as an array, because `languagesOf` maps it and `open` spreads it without a
  // check.
  useDefaults: () => ({
    name: '',
    subject: '',
    body: '',
    eMailTemplateKind: 'KEINE',
    languageCode: MAIN_LANGUAGE_CODE,
    childs: [],
  }),
  // Cleans the main text and each version alike, and turns missing `childs` into an empty array
  // for the same reason as in the defaults.
  read: (template) => ({
    ...template,
    body: withoutSignature(template.body),
    childs: (template.childs ?? []).map((version: typeof template) => ({
      ...version,
      body: withoutSignature(version.body),
    })),
  }),
  useSave: useSaveVersions,
  tabs: [{ value: 'general', label: 'MASK.GENERAL', content: GeneralTab }, 'attachments'],
})

/** The form of a mail template with all its languages. */
export const EmailTemplateMask = (props: MaskProps) => (
  <DefinedMask form={templateForm} {...useFormEvents('EMailTemplate', props)} />
)
