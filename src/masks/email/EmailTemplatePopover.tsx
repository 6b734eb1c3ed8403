/*
 * Draws the popover in which a new mail gets its template, as up to three lists: the main
 * templates, the others and one row for a blank mail. It keeps no state and only reports clicks: a
 * click on a name goes to `onTemplateClick`, a click on a star to `onStandardSelect`. Closing the
 * popover, starting the mail and storing the standard are left to the component that renders it.
 * The star is drawn in the rows of the main templates only.
 */
import { Star } from 'lucide-react'
import { useUser } from '../../core/user.tsx'
import { sortedByName } from '../../i18n/sorting.ts'
import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../../ui/buttons/IconButtonWithTooltip.tsx'
import { Popover } from '../../ui/layers/Popover.tsx'
import text from '../../ui/look/text.module.css'
import { ComingPart } from '../../ui/waiting/Coming.tsx'
import css from './EmailTemplatePopover.module.css'
import type { EmailTemplate } from './useEmailTemplates.ts'

/**
 * Without `isStandard` the star is drawn empty, as for a template that is not the standard.
 */
type Offered = EmailTemplate & { isStandard?: boolean }

interface Props {
  /** The popover opens at this element and is closed without it. */
  anchorEl: HTMLElement | null
  onClose: () => void
  templates: readonly Offered[]
  /** Shown above the others. The master user can make one of them the standard. */
  mainTemplates?: readonly Offered[] | null
  /**
   * The lists are drawn even while this is set, so templates that have already arrived can be
   * clicked below the waiting indicator.
   */
  pending?: boolean
  /** Also offers a mail without a template. */
  noTemplate?: boolean
  /**
   * Gets null from the blank row, which tells that choice apart from closing the popover without
   * choosing.
   */
  onTemplateClick: (template: EmailTemplate | null) => void
  /**
   * Gets the template whether its star is filled or empty, so the receiver decides between setting
   * and clearing the standard.
   */
  onStandardSelect: (template: EmailTemplate) => void
}

/** Lets the user choose the template of a new mail. */
export function EmailTemplatePopover(props: Props) {
  const { anchorEl, onClose, templates, mainTemplates, pending, noTemplate, onTemplateClick } = props
  const t = useT()
  return (
    <Popover
      open={!!anchorEl}
      anchorEl={anchorEl}
      onClose={onClose}
      anchorOrigin={{ vertical: 'bottom', horizontal: 'center' }}
      transformOrigin={{ vertical: 'top', horizontal: 'center' }}
    >
      <div className={css.templates}>
        <h3 className={css.title}>{t('COMMON.EMAIL_TEMPLATES')}</h3>
        {pending && <ComingPart />}
        {!!mainTemplates?.length && (
          <ul>
            {byName(mainTemplates).map((template) => (
              <Row key={template.id} name={template.name} onClick={() => onTemplateClick(template)}>
                <StandardMark {...template} onClick={() => props.onStandardSelect(template)} />
              </Row>
            ))}
          </ul>
        )}
        {templates.length > 0 && (
          <ul>
            {byName(templates).map((template) => (
              <Row key={template.id} name={template.name} onClick={() => onTemplateClick(template)} />
            ))}
          </ul>
        )}
        {noTemplate && (
          <ul>
            <Row name={t('COMMON.BLANK')} onClick={() => onTemplateClick(null)} />
          </ul>
        )}
      </div>
    </Popover>
  )
}

interface RowProps {
  name: string
  onClick: () => void
  /**
   * Placed beside the button, not inside it, because HTML forbids nested buttons and a click on
   * the star must not choose the template as well.
   */
  children?: React.ReactNode
}

const Row = ({ name, onClick, children }: RowProps) => (
  <li className={css.row}>
    <button type="button" className={text.ellipsis} title={name} onClick={onClick}>
      {name}
    </button>
    {children}
  </li>
)

/** Marks the standard template. Only the master user can change it. */
function StandardMark({ isStandard, onClick }: { isStandard?: boolean; onClick: () => void }) {
  const t = useT()
  // The fill is the only visible difference between the two states. The icon is hidden from screen
  // readers, so the elements around it have to express the state: the label of the span, or
  // `aria-pressed` on the button.
  const star = <Star size={18} fill={isStandard ? 'currentColor' : 'none'} aria-hidden />
  // The hook runs before either return, so the order of hooks stays the same for both kinds of
  // user. Other users see a plain star at the standard template and nothing at the rest.
  if (!useUser()?.isMaster)
    return (
      isStandard && (
        <span className={css.standard} role="img" aria-label={t('COMMON.DEFAULT')}>
          {star}
        </span>
      )
    )
  return (
    <IconButtonWithTooltip
      icon={star}
      tooltip={t('EMAILTEMPLATE.STANDARD_FOR_CONTEXT')}
      aria-pressed={!!isStandard}
      onClick={onClick}
    />
  )
}

/**
 * Both lists pass through this, so the rows are ordered by name, whatever order the caller gave
 * them.
 */
const byName = (templates: readonly Offered[]) => sortedByName(templates, ({ name }) => name)
