import type { AnyRecord } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { Dialog, DialogActions, DialogContent } from '../../ui/layers/Dialog.tsx'
import css from './DuplicatesDialog.module.css'

interface Props {
  open: boolean
  duplicates: AnyRecord[]
  onAnswer: (save: boolean) => void
}

const columns = [
  ['firm1', 'COMMON.NAME'],
  ['street', 'COMMON.STREET'],
  ['postalCode', 'COMMON.POSTAL_CODE'],
  ['city', 'COMMON.CITY'],
] as const

export function DuplicatesDialog({ open, duplicates, onAnswer }: Props) {
  const t = useT()
  return (
    <Dialog
      open={open}
      title={t('MASK.DUPLICATES_DIALOG.TITLE')}
      paperClass={css.paper}
      onClose={() => onAnswer(false)}
    >
      <DialogContent>
        <p>{t('MASK.DUPLICATES_DIALOG.DESCRIPTION')}</p>
        <table className={css.table}>
          <thead>
            <tr>
              {columns.map(([field, title]) => (
                <th key={field}>{t(title)}</th>
              ))}
            </tr>
          </thead>
          <tbody>
            {duplicates.map((partner) => (
              <tr key={partner.id}>
                {columns.map(([field]) => (
                  <td key={field}>{partner[field]}</td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </DialogContent>
      <DialogActions>
        <BaseActionButton title={t('ALERTS.BTN_ABORT')} onClick={() => onAnswer(false)} autoFocus />
        <BaseActionButton title={t('ALERTS.IGNORE_AND_SAVE')} onClick={() => onAnswer(true)} />
      </DialogActions>
    </Dialog>
  )
}
