import type { ReactNode } from 'react'
import { LoadingLine } from '../../ui/waiting/Spinner.tsx'
import css from './MaskHeader.module.css'
import { MaskPageHeader } from './MaskPageHeader.tsx'
import { MaskStatusBanner } from './MaskStatusBanner.tsx'

interface Props {
  title: string
  subTitle?: string
  isLoading?: boolean
  tabs?: ReactNode
  actions?: ReactNode
  /** Further banners below the first. */
  children?: ReactNode
}

/** The header of a form: title, buttons, tabs, and the reason if the record cannot be edited. */
export function MaskHeader({ title, subTitle, isLoading, tabs, actions, children }: Props) {
  return (
    <MaskPageHeader
      title={title}
      subTitle={subTitle}
      breadcrumbTitle={subTitle}
      breadcrumbsChildren={actions && <MaskButtonBar>{actions}</MaskButtonBar>}
      tabs={tabs}
    >
      {isLoading ? (
        <LoadingLine className={css.progress} label={title} />
      ) : (
        <>
          <MaskStatusBanner />
          {children}
        </>
      )}
    </MaskPageHeader>
  )
}

export const MaskButtonBar = ({ children }: { children: ReactNode }) => <div className={css.buttons}>{children}</div>
