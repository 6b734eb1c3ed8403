import { SettingsCatalogue } from '../../core/settings/catalogue.ts'
import { useSetting } from '../../core/settings/SettingsProvider.tsx'
import { textOf, useT } from '../../i18n/texts.ts'
import { ObjectTypeByEntity } from '../../model/objectTypes.ts'
import { BaseActionButton } from '../buttons/BaseActionButton.tsx'
import { LabeledCheckbox } from '../fields/LabeledCheckbox.tsx'
import { Dialog } from '../layers/Dialog.tsx'
import text from '../look/text.module.css'
import { useScreens } from '../screens/screens.tsx'
import { useMaskModal } from '../screens/useMaskModal.tsx'
import { ComingLines } from '../waiting/Coming.tsx'
import css from './CallDialog.module.css'
import { type Callee, type Outsider, useTelephoneNumbers } from './useTelephoneNumbers.ts'

type Props = Callee & {
  open: boolean
  onClose: () => void
}

/** Lists all phone numbers of a company, contact or colleague. The device dials the chosen one. */
export function CallDialog({ open, onClose, ...callee }: Props) {
  const t = useT()
  const { user, partner, number: known } = callee
  const contact = user ? undefined : callee.contact
  const { numbers, pending, failed } = useTelephoneNumbers(callee)
  const shown: { kind?: string; number: string }[] = numbers.length ? numbers : known ? [{ number: known }] : []
  const about = user
    ? [user.role || user.departmentName]
    : contact
      ? [contact.role || contact.department?.name, partner.name]
      : []

  const hasMemos = !!useScreens().masks.callMemo
  const { value: addsMemo, set: setAddsMemo } = useSetting(SettingsCatalogue.callModalAddCallMemo())
  const openMask = useMaskModal()
  const onDial = () => {
    onClose()
    if (hasMemos && addsMemo) openMask({ entity: 'callMemo', presets: user ? undefined : memoOf({ partner, contact }) })
  }
  return (
    <Dialog
      open={open}
      onClose={onClose}
      title={t('CALL_DIALOG.HEADLINE', { name: (user ?? contact)?.displayName ?? partner?.name })}
    >
      <div className={css.content}>
        {about.filter(Boolean).map((line) => (
          <p key={line} className={text.second}>
            {line}
          </p>
        ))}
        {shown.length ? (
          <dl className={css.numbers}>
            {shown.map(({ kind, number }) => (
              <div key={kind ?? number}>
                <dt>{kind && textOf('CALL_DIALOG', kind)}</dt>
                <dd>
                  <BaseActionButton href={`tel:${number}`} title={number} alignment="left" onClick={onDial} />
                </dd>
              </div>
            ))}
          </dl>
        ) : (
          !pending && <p>{t(failed ? 'LISTS_PAGES.FAILED' : 'CALL_DIALOG.NONE_AVAILABLE')}</p>
        )}
        {pending && <ComingLines count={1} />}
        {hasMemos && (
          <LabeledCheckbox
            label={t('INPUTS.ADD_CALL_MEMO')}
            checked={addsMemo}
            onChange={({ target }) => void setAddsMemo(target.checked)}
          />
        )}
      </div>
    </Dialog>
  )
}

/** The fields that a call memo starts with. */
function memoOf({ partner: { entity, id, name }, contact }: Outsider) {
  return { businessPartner: { id, businessPartnerType: ObjectTypeByEntity[entity], data: { id, name } }, contact }
}
