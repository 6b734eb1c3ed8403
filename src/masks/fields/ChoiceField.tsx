import { type TextKey, useT } from '../../i18n/texts.ts'
import { Tooltip } from '../../ui/layers/Tooltip.tsx'
import { useMaskController } from './binding.tsx'
import { MaskLabeledCheckbox } from './CheckField.tsx'
import css from './ChoiceField.module.css'

export interface ChoiceFieldProps {
  name: string
  /** Only for screen readers, because the choices explain the field. */
  label: TextKey
  /** `objection` is the reason why a choice is disabled. */
  choices: { value: unknown; label: TextKey; objection?: TextKey | false }[]
}

/** A field that shows all its choices. */
export function ChoiceField({ name, label, choices }: ChoiceFieldProps) {
  const t = useT()
  const { value, onChange, onBlur } = useMaskController({ name }).field
  return (
    <div role="radiogroup" aria-label={t(label)} className={css.choices}>
      {choices.map((choice) => (
        <Tooltip key={choice.label} title={choice.objection && t(choice.objection)} activateForDisabled>
          <MaskLabeledCheckbox
            control="radio"
            name={name}
            label={t(choice.label)}
            horizontalPadding={false}
            fitContent
            checked={(value ?? choices[0]?.value) === choice.value}
            disabled={!!choice.objection || undefined}
            onChange={() => onChange(choice.value)}
            onBlur={onBlur}
          />
        </Tooltip>
      ))}
    </div>
  )
}
