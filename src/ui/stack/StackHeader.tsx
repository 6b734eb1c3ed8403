import { useT } from '../../i18n/texts.ts'
import { IconButtonWithTooltip } from '../buttons/IconButtonWithTooltip.tsx'
import { ArrowBackIcon, CloseIcon } from '../look/icons.tsx'
import { RecordTitle } from '../look/RecordTitle.tsx'
import text from '../look/text.module.css'
import css from './StackHeader.module.css'
import type { ViewStackItem } from './StackProvider.tsx'

interface StackHeaderProps {
  stack: ViewStackItem[]
  current?: ViewStackItem
  currentIndex?: number
  /** Goes back to the previous view, or to the one of a breadcrumb. */
  goBack: (index?: number) => void
  close: () => void
  heading?: 'h3' | 'h4'
  hideBreadcrumbs?: boolean
  className?: string
}

/** The header of a view: the back or close button, the title and the breadcrumbs. */
export function StackHeader({
  stack,
  current,
  currentIndex,
  goBack,
  close,
  heading = 'h4',
  hideBreadcrumbs,
  className = '',
}: StackHeaderProps) {
  const t = useT()
  if (!current?.title) return null
  const visible = currentIndex === undefined ? stack : stack.slice(0, currentIndex + 1)
  const closes = currentIndex === 0
  const tall = !hideBreadcrumbs && visible.length > 1
  const Heading = heading
  return (
    <header
      className={`${css.head} ${className}`}
      data-testid="breadcrumbs-container"
      data-tall={tall ? '' : undefined}
    >
      <IconButtonWithTooltip
        className={css.out}
        quiet
        aria-label={t(closes ? 'ALERTS.CLOSE' : 'LOGIN.MFA.BACK')}
        icon={
          closes ? (
            <CloseIcon size={20} data-testid="closeIcon" />
          ) : (
            <ArrowBackIcon size={20} data-testid="goBackIcon" />
          )
        }
        onClick={() => (closes ? close() : goBack())}
      />
      <div className={css.lines}>
        <Heading className={`${css.title} ${text[heading === 'h3' ? 'heading3' : 'heading4']}`}>
          {current.subTitle ? (
            <RecordTitle kind={current.title} name={current.subTitle} />
          ) : (
            <span title={current.title}>{current.title}</span>
          )}
        </Heading>
        {tall && <Breadcrumbs views={visible.slice(0, -1)} goBack={goBack} />}
      </div>
      {current.breadcrumbRightElement}
    </header>
  )
}

interface BreadcrumbsProps {
  views: ViewStackItem[]
  goBack: (index: number) => void
}

function Breadcrumbs({ views, goBack }: BreadcrumbsProps) {
  return (
    <ol className={css.crumbs}>
      {views.map(({ breadcrumbTitle, title }, index) => {
        const label = breadcrumbTitle || title
        return (
          label && (
            <li key={index}>
              <button type="button" onClick={() => goBack(index)}>
                {label}
              </button>
            </li>
          )
        )
      })}
    </ol>
  )
}
