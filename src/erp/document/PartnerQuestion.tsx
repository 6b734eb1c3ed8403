import { useRef, useState } from 'react'
import type { AnyRecord } from '../../data/request.ts'
import { useT } from '../../i18n/texts.ts'
import {
  type BusinessPartnerEntity,
  BusinessPartnerPicker,
  businessPartnerPickerFields,
} from '../../pickers/BusinessPartnerPicker.tsx'
import { PickerFooter } from '../../pickers/PickerFooter.tsx'
import { ConfirmedSearchContext } from '../../pickers/PickerPopover.tsx'
import { TypedTextProvider } from '../../pickers/typedText.tsx'
import { BaseActionButton } from '../../ui/buttons/BaseActionButton.tsx'
import { Dialog, DialogActions, DialogContent } from '../../ui/layers/Dialog.tsx'
import { useTypedAhead } from '../../ui/screens/useTypedAhead.ts'
import { useHistoryStack } from '../../ui/stack/StackProvider.tsx'
import css from './PartnerQuestion.module.css'

interface Subject {
  /** The kinds of companies that can be chosen, each on a tab. */
  partners: readonly BusinessPartnerEntity[]
  /** What the company is called, if it is neither customer nor supplier. */
  role?: 'creditor'
}

/**
 * Asks for the company of a new document, because the server cannot create one without it. Cancelling closes the form.
 */
export function usePartnerQuestion({ partners, role }: Subject) {
  const [answer, setAnswer] = useState<{ partner: AnyRecord; typed?: string }>()
  // The user may have confirmed a search and typed on before the company was found. This text now goes to the form.
  useTypedAhead(!!answer, answer?.typed)
  const question = (
    <PartnerQuestion
      partners={partners}
      role={role}
      onChoose={(partner) => setAnswer({ partner })}
      onGoOn={(typed) => setAnswer((now) => now && { ...now, typed })}
    />
  )
  return { partner: answer?.partner, question }
}

interface Props extends Subject {
  onChoose: (partner: AnyRecord) => void
  /** Receives each confirmed search text. A text that arrives after the choice was typed for the form. */
  onGoOn: (typed: string) => void
}

function PartnerQuestion({ partners, role, onChoose, onGoOn }: Props) {
  const t = useT()
  const { close } = useHistoryStack()
  const [isOpen, setOpen] = useState(true)
  const [entity, setEntity] = useState(partners[0]!)
  const abort = () => {
    setOpen(false)
    void close()
  }
  const choose = (chosen: AnyRecord | null) => chosen && onChoose(chosen)
  /** Set while a confirmed search is running. Tab then stays in the picker, because the dialog is about to close. */
  const isComing = useRef(false)
  /** As in the fields of forms, Tab confirms the search, and what the user types afterwards belongs to the form. */
  const confirmedSearch = {
    confirm: (text: string) => {
      isComing.current = true
      onGoOn(text)
    },
    fail: () => {
      isComing.current = false
    },
    isHidden: true,
  }
  return (
    <Dialog open={isOpen} title={t('COMMON.SELECTION_REQUIRED')} onClose={abort}>
      <DialogContent>
        <p>{t('ALERTS.PRESELECT_INFO', { context: role ?? (partners.length > 1 ? undefined : partners[0]) })}</p>
        <div
          className={css.picker}
          onKeyDown={(event) => event.key === 'Tab' && isComing.current && event.preventDefault()}
        >
          <TypedTextProvider>
            <ConfirmedSearchContext value={confirmedSearch}>
              <BusinessPartnerPicker
                autoFocus
                entities={partners}
                maxItems={7}
                onTabChange={setEntity}
                onChange={choose}
              />
            </ConfirmedSearchContext>
            <PickerFooter entity={entity} data={businessPartnerPickerFields} onChange={choose} />
          </TypedTextProvider>
        </div>
      </DialogContent>
      <DialogActions>
        <BaseActionButton title={t('ALERTS.BTN_ABORT')} onClick={abort} />
      </DialogActions>
    </Dialog>
  )
}
