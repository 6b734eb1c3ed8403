import { UserRoundPlus } from 'lucide-react'
import { NativeTypes } from 'react-dnd-html5-backend'
import { useReadLegalNotice } from '../../data/legalNotice.ts'
import { usePermissions } from '../../data/permissions.ts'
import { useT } from '../../i18n/texts.ts'
import { useDrop } from '../../lib/dragging.ts'
import { parseHtml } from '../../lib/parseHtml.ts'
import { useSearchActions } from '../../ui/globalSearch/useSearchActions.tsx'
import { useDialogs } from '../../ui/layers/dialogs.tsx'
import text from '../../ui/look/text.module.css'
import { safeHtml } from '../../ui/richText/safeHtml.ts'
import css from './DragLayer.module.css'

/** Covers the page while the user drags a text from another window, such as the legal notice of a website. */
export const HtmlDropZones = () => (
  <div className={css.zones}>
    <HtmlDropZone entity="customer" />
    <HtmlDropZone entity="supplier" />
  </div>
)

const texts = {
  customer: { title: 'DRAG.CUSTOMER_CREATE', refusal: 'ALERTS.NOT_AUTHORIZED_TO_CREATE_CUSTOMER' },
  supplier: { title: 'DRAG.SUPPLIER_CREATE', refusal: 'ALERTS.NOT_AUTHORIZED_TO_CREATE_SUPPLIER' },
} as const

function HtmlDropZone({ entity }: { entity: 'customer' | 'supplier' }) {
  const t = useT()
  const { alert } = useDialogs()
  const { create } = useSearchActions(entity)
  const readLegalNotice = useReadLegalNotice()
  const mayCreate = usePermissions().permissions[entity].canAdd()
  const { title, refusal } = texts[entity]

  const take = async (dropped: string) => {
    if (!mayCreate) return alert({ title: t('ALERTS.PERMISSION_READ_FAILED'), description: t(refusal) })
    const html = safeHtml(dropped).normalize('NFC')
    create(await readLegalNotice(html, plainText(html)))
  }
  const [isOver, drop] = useDrop({
    accept: NativeTypes.HTML,
    drop: ({ html }: { html: string }) => void take(html),
    collect: (monitor) => monitor.isOver(),
  })
  return (
    <div ref={(element) => void drop(element)} className={css.zone} data-over={isOver ? '' : undefined}>
      <UserRoundPlus size={32} aria-hidden />
      <h4 className={text.heading4}>{t(title)}</h4>
      {!mayCreate && <p>{t('DRAG.NO_PERMISSON')}</p>}
    </div>
  )
}

const plainText = (html: string) => parseHtml(html).body.textContent.replace(/\s+/g, ' ').trim()
