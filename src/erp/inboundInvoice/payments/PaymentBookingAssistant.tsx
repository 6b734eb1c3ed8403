import { Check } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { useWatch } from 'react-hook-form'
import { formatNumber } from '../../../i18n/numbers.ts'
import { useT } from '../../../i18n/texts.ts'
import { MaskNumberInput } from '../../../masks/fields/NumberField.tsx'
import { MaskBaseActionButton } from '../../../masks/frame/maskControls.ts'
import { useOpenEntry } from '../../../ui/fields/openEntry.ts'
import { useDialogs } from '../../../ui/layers/dialogs.tsx'
import { type Assistance, assist, entriesOf, mistakeIn, reductionOf } from './assistance.ts'
import css from './payments.module.css'
import { useChangePayments, useRest } from './payments.ts'

/** Books a payment and its cash discount in one step. */
export function PaymentBookingAssistant() {
  const t = useT()
  const { id, skontoPercent, grossAmount } = useWatch()
  const rest = useRest()
  const change = useChangePayments(id)
  const { confirm } = useDialogs()
  /** `now` is the time of the last change. A repeated attempt sends it again, which identifies the payment. */
  const [typed, setTyped] = useState<Assistance & { now: string }>()
  const [isSending, setSending] = useState(false)
  const state = typed ?? { discount: skontoPercent || 0, discountAmount: 0, paymentAmount: 0, typedAmount: 0 }
  const entries = entriesOf(state, typed?.now ?? '')
  const total = reductionOf(state)
  const mistake = mistakeIn(total, rest)
  const amounts = { total: formatNumber(total), rest: formatNumber(rest) }
  // These amounts are not values of the form, and would be lost when it is saved or closed.
  useOpenEntry({ label: t('INPUTS.PAYMENT') }, typed && entries.length ? amounts.total : undefined, {
    mistake: t('MASK.NOT_SAVED_YET', { name: t('PAYMENT.BOOKING_ASSISTANCE_TITLE') }),
  })
  const register = async () => {
    if (!entries.length || isSending) return
    const question = mistake && {
      title: t('PAYMENT.BOOKING_ASSISTANCE_TITLE'),
      description: t(`PAYMENT.${mistake}_QUESTION`, amounts),
      confirmLabel: t('PAYMENT.BOOKING_ASSISTANCE_BUTTON'),
      cancelLabel: t('ALERTS.BTN_ABORT'),
    }
    if (question && !(await confirm(question))) return
    setSending(true)
    // Clears the fields only after a successful save, and only if the user has not typed since.
    if (await change({ add: entries })) setTyped((newest) => (newest === typed ? undefined : newest))
    setSending(false)
  }
  const area = useRef<HTMLElement>(null)
  const isCleared = !typed
  // A focused field shows its typed text until the user leaves it. The next payment would be appended to the last one.
  useEffect(() => {
    const field = document.activeElement
    if (!isCleared || !(field instanceof HTMLInputElement) || !area.current?.contains(field)) return
    field.blur()
    field.focus()
  }, [isCleared])
  const input = (field: 'discount' | 'discountAmount' | 'paymentAmount') => ({
    value: state[field] || null,
    onChange: (value: number | null) => {
      const next = assist(state, field, value ?? 0, { gross: grossAmount ?? 0, rest })
      setTyped({ ...next, now: new Date().toISOString() })
    },
  })
  return (
    <section
      ref={area}
      className={css.assistant}
      aria-label={t('PAYMENT.BOOKING_ASSISTANCE_TITLE')}
      data-sends-itself=""
      onKeyDown={(event) => {
        // Enter must not submit the surrounding form.
        if (event.key !== 'Enter' || !(event.target instanceof HTMLInputElement)) return
        event.preventDefault()
        void register()
      }}
    >
      <h3>{t('PAYMENT.BOOKING_ASSISTANCE_TITLE')}</h3>
      <MaskNumberInput label={t('INPUTS.DISCOUNT')} unit="%" {...input('discount')} />
      <MaskNumberInput
        label={t('COMMON.DISCOUNT_AMOUNT')}
        unit="€"
        maximumFractionDigits={2}
        {...input('discountAmount')}
      />
      <MaskNumberInput
        label={t('INPUTS.PAYMENT')}
        unit="€"
        maximumFractionDigits={2}
        error={mistake && t(`PAYMENT.${mistake}`, amounts)}
        {...input('paymentAmount')}
      />
      <MaskBaseActionButton
        icon={<Check size={20} />}
        title={t('PAYMENT.BOOKING_ASSISTANCE_BUTTON')}
        disabled={entries.length && !isSending ? undefined : true}
        onClick={() => void register()}
      />
    </section>
  )
}
