import { FolderPlus, Mail } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useBinaryTransfer } from '../../core/binaryTransfer.tsx'
import { useT } from '../../i18n/texts.ts'
import { DropZone } from '../../ui/files/DropZone.tsx'
import { claimFiles } from '../../ui/files/drops.ts'
import { useOpenMask } from '../../ui/screens/openMask.tsx'
import { useFilePage } from '../filePageContext.ts'
import css from './FileDropZones.module.css'

/** The drop zones for files. Incoming invoices cannot be created from a file. */
const zones = [
  { entity: 'document', text: 'FILE.dropoperation.create_document', Icon: FolderPlus },
  { entity: 'eMail', text: 'FILE.dropoperation.create_eMail', Icon: Mail },
  { entity: 'inboundInvoice', text: 'FILE.dropoperation.create_inboundInvoice', Icon: FolderPlus, disabled: true },
] as const

/** Shows drop zones while the user drags files over the page. */
export function FileDropZones({ children, className = '' }: { children: ReactNode; className?: string }) {
  const t = useT()
  const [isOver, setOver] = useState(false)
  const { setTransferData } = useBinaryTransfer()
  const { handler: openMask } = useOpenMask()
  const { type, id, contactId } = useFilePage()
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: keyboard users add files in the forms
    <div
      className={`${css.frame} ${className}`}
      onDragEnter={({ dataTransfer }) => dataTransfer.types.includes('Files') && setOver(true)}
      onDragOver={(event) => {
        // Files dropped beside the zones are ignored. Without this the browser would open them.
        if (!claimFiles(event)) return
        event.preventDefault()
        event.dataTransfer.dropEffect = 'none'
      }}
      onDragLeave={({ currentTarget, relatedTarget }) => {
        if (!currentTarget.contains(relatedTarget as Node | null)) setOver(false)
      }}
      onDrop={(event) => {
        if (claimFiles(event)) event.preventDefault()
        setOver(false)
      }}
    >
      {children}
      {isOver && (
        <div className={css.zones}>
          {zones.map(({ entity, text, Icon, ...zone }) => (
            <DropZone
              key={entity}
              className={css.zone}
              {...zone}
              onFiles={(files) => {
                setTransferData(files)
                openMask({
                  entity,
                  params: { basedon: 'transfer' },
                  // The new record starts with the selected contact.
                  template: contactId ? { entity: 'contact', id: `${contactId}:${type}:${id}` } : undefined,
                })
              }}
            >
              <Icon size={24} aria-hidden />
              <h3>{t(text)}</h3>
            </DropZone>
          ))}
        </div>
      )}
    </div>
  )
}
