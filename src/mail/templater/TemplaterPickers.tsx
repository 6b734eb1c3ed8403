/*
 * Renders the two fields that put a template and a signature into the mail being written. Each
 * choice goes through one shared queue to the functions of `useEmailTemplater`, which change the
 * form; the fields then read their value back from the form. Two effects use the same queue: one
 * runs `begin` on mount, the other runs `refill` when the records behind the text marks change.
 */
import { cloneElement, type ReactElement, useEffect, useEffectEvent, useRef, useState } from 'react'
import { useWatch } from 'react-hook-form'
import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { useDataProvider } from '../../data/useDataProvider.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { serialQueue } from '../../lib/serialQueue.ts'
import { emailTemplateFields } from '../../masks/email/useEmailTemplates.ts'
import { MaskPickerTargetButton } from '../../masks/fields/PickerField.tsx'
import { layoutClass } from '../../masks/frame/MaskGrid.tsx'
import { useMask } from '../../masks/mask.tsx'
import type { PickerProps } from '../../pickers/FixedDataPicker.tsx'
import { ListPicker } from '../../pickers/ListPicker.tsx'
import { PickerFooter } from '../../pickers/PickerFooter.tsx'
import { PickerPopover } from '../../pickers/PickerPopover.tsx'
import { readParams } from '../form/params.ts'
import { SignatureFooter, SignaturePicker } from '../signatures.tsx'
import { toTemplateVariables } from './processTemplate.ts'
import { useEmailTemplater } from './useEmailTemplater.ts'
import { useLastTemplate } from './useLastTemplate.ts'

/** Selects the template and the signature of the mail that is being written. */
export function TemplaterPickers() {
  const { begin, applyTemplate, applySignature, refill } = useEmailTemplater()
  const mask = useMask()
  const { value: lastTemplate } = useLastTemplate(mask, mask.data)
  const { value: lastSignature } = useSetting(SettingsCatalogue.lastUsedEmailSignature())
  // Applies the choices one after another, in their order. Failures have already shown a message.
  const [inTurn] = useState(serialQueue)
  // Turns an asynchronous action into a handler that returns nothing. The empty catch keeps a
  // failed action from becoming an unhandled rejection. The comma in `<Text,>` is needed because
  // TSX would otherwise read it as a tag.
  const choose =
    <Text,>(apply: (text: Text) => Promise<void>) =>
    (text: Text) =>
      void inTurn(() => apply(text)).catch(() => {})
  // `begin` takes no argument, so the `undefined` passed below is ignored. Being queued on mount,
  // it finishes before a choice that the user makes meanwhile.
  const start = useEffectEvent(choose(begin))
  useEffect(() => start(undefined), [])

  // `toTemplateVariables` builds a new object on each call, so the variables are compared as a
  // string. Edits to the subject or body leave it unchanged.
  const about = useWatch({ compute: (mail) => JSON.stringify(toTemplateVariables(mail)) })
  // Starts with the current variables, so the first run of the effect does not fill the text
  // again. If `emailContactIds` then goes from [] to ["7"], the strings differ and one refill is
  // queued.
  const filledFor = useRef(about)
  // The effect event calls the `refill` of the latest render, while the effect itself depends on
  // `about` alone.
  const follow = useEffectEvent(choose(refill))
  useEffect(() => {
    if (about === filledFor.current) return
    filledFor.current = about
    follow(undefined)
  }, [about])
  return (
    <>
      <TextPickerField
        name="emailTemplate"
        label="INPUTS.TEMPLATE"
        lastUsed={lastTemplate}
        picker={<EmailTemplatePicker />}
        footer={<PickerFooter entity="eMailTemplate" data={emailTemplateFields} />}
        onChange={choose(applyTemplate)}
      />
      <TextPickerField
        name="emailSignature"
        label="INPUTS.SIGNATURE"
        lastUsed={lastSignature}
        picker={<SignaturePicker />}
        footer={<SignatureFooter />}
        onChange={choose(applySignature)}
      />
    </>
  )
}

/**
 * Selects a template in its main language. If the mail was opened with a template, only templates of the same kind are
 * offered.
 */
function EmailTemplatePicker(picker: PickerProps) {
  // Stays undefined if the mail was opened without a template; the filter then has only the
  // language condition.
  const kind = readParams(useMask().params).template?.eMailTemplateKind
  const found = useDataProvider({
    entity: 'eMailTemplate',
    operationName: 'GetEmailTemplates',
    data: emailTemplateFields,
    filter: [{ languageCode: { $eq: 0 } }, ...(kind ? [{ eMailTemplateKind: { $eq: kind } }] : [])],
  })
  return (
    <ListPicker
      filterBy="name"
      sortBy="name"
      sortFixedData
      fixedDataSet={found}
      renderItemContent={({ name }) => <span title={name}>{name}</span>}
      {...picker}
    />
  )
}

interface FieldProps {
  name: 'emailTemplate' | 'emailSignature'
  label: TextKey
  /** Shown for a draft, which does not store its template and signature. */
  lastUsed: { name: string } | null
  picker: ReactElement<PickerProps>
  /**
   * With `never` as the parameter, a footer fits whether its handler expects a template or a
   * signature.
   */
  footer: ReactElement<{ onChange?: (text: never) => void }>
  // biome-ignore lint/suspicious/noExplicitAny: a template or a signature
  onChange: (text: any) => void
}

/** A picker whose choice is inserted into the mail. The field shows the choice afterwards. */
function TextPickerField({ name, label, lastUsed, picker, footer, onChange }: FieldProps) {
  const t = useT()
  const chosen = useWatch({ name })
  // Only undefined falls back to the last used one. Clearing stores null, so the field becomes
  // empty instead of showing the last choice again.
  const value = chosen === undefined ? lastUsed : chosen
  // The elements arrive without a value or handler and get them here. A text from the footer thus
  // takes the same path as one from the picker.
  return (
    <PickerPopover picker={cloneElement(picker, { value, onChange })} footer={cloneElement(footer, { onChange })}>
      {({ ref, onClick }) => (
        <MaskPickerTargetButton
          ref={ref}
          className={`${layoutClass('wide')} ${layoutClass('half')}`}
          label={t(label)}
          value={value?.name}
          onClick={onClick}
          onClear={() => onChange(null)}
        />
      )}
    </PickerPopover>
  )
}
