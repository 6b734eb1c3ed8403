import { useUser } from '../../core/user.tsx'
import { useT } from '../../i18n/texts.ts'
import { usePopoverState } from '../../lib/dom.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { LabeledCheckbox } from '../../ui/fields/LabeledCheckbox.tsx'
import { Popover } from '../../ui/layers/Popover.tsx'
import { SettingsIcon } from '../../ui/look/icons.tsx'
import { TitledDivider } from '../../ui/look/TitledDivider.tsx'
import css from './report.module.css'
import type { useReportOptions } from './reportOptions.ts'
import type { Report } from './serverReports.ts'

type Options = ReturnType<typeof useReportOptions>

/** The options of a server report. */
export function ReportOptionsEditor({ report, options }: { report: Report; options: Options }) {
  const t = useT()
  const isMaster = !!useUser()?.isMaster
  const offered = (report.reportOptions ?? []).flatMap((option) => (option ? [option] : []))
  if (!offered.length) return null
  return (
    <div>
      <TitledDivider title={t('MASK.OPTIONS')} />
      {offered.map(({ optionId, displayname }) => {
        const id = Number(optionId)
        const mayChoose = options.ruleOf(id).userEditAllowed
        return (
          <div key={id} className={css.option}>
            <LabeledCheckbox
              label={displayname}
              checked={options.values[id] ?? false}
              disabled={!mayChoose}
              title={mayChoose ? undefined : t('RIGHTS.MISSING')}
              onChange={(event) => options.choose(id, event.target.checked)}
            />
            {isMaster && <OptionRuleButton name={displayname ?? ''} optionId={id} options={options} />}
          </div>
        )
      })}
    </div>
  )
}

function OptionRuleButton({ name, optionId, options }: { name: string; optionId: number; options: Options }) {
  const t = useT()
  const { handleClick, ...popover } = usePopoverState('bottom')
  const rule = options.ruleOf(optionId)
  return (
    <>
      <IconButtonWithTooltip
        quiet
        size="small"
        icon={<SettingsIcon size={16} />}
        tooltip={`${t('MASK.SETTINGS')}: ${name}`}
        onClick={handleClick}
      />
      <Popover {...popover}>
        <div className={css.rule}>
          <LabeledCheckbox
            label={t('REPORT.OPTIONS.SET_BY_DEFAULT')}
            checked={rule.defaultValue}
            onChange={(event) => options.rule({ ...rule, defaultValue: event.target.checked })}
          />
          <LabeledCheckbox
            label={t('REPORT.OPTIONS.EDITABLE_BY_USER')}
            checked={rule.userEditAllowed}
            onChange={(event) => options.rule({ ...rule, userEditAllowed: event.target.checked })}
          />
        </div>
      </Popover>
    </>
  )
}
