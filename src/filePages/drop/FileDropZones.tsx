import { FolderPlus, Mail } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { useBinaryTransfer } from '../../core/binaryTransfer.tsx'
import { useT } from '../../i18n/texts.ts'
import { DropZone } from '../../ui/files/DropZone.tsx'
import { claimFiles } from '../../ui/files/drops.ts'
import { useOpenMask } from '../../ui/screens/openMask.tsx'
import { useFilePage } from '../filePageContext.ts'
import css from './FileDropZones.module.css'

/** What becomes of files that are dropped here. Nobody can begin an incoming invoice with a file. */
const zones = [
  { entity: 'document', text: 'FILE.dropoperation.create_document', Icon: FolderPlus },
  { entity: 'eMail', text: 'FILE.dropoperation.create_eMail', Icon: Mail },
  { entity: 'inboundInvoice', text: 'FILE.dropoperation.create_inboundInvoice', Icon: FolderPlus, disabled: true },
] as const

/** Offers, while files are carried over the page, what can be made of them. */
export function FileDropZones({ children, className = '' }: { children: ReactNode; className?: string }) {
  const t = useT()
  const [isOver, setOver] = useState(false)
  const { setTransferData } = useBinaryTransfer()
  const { handler: openForm } = useOpenMask()
  const { type, id, contactId } = useFilePage()
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: whoever has no mouse adds files in the forms
    <div
      className={`${css.frame} ${className}`}
      onDragEnter={({ dataTransfer }) => dataTransfer.types.includes('Files') && setOver(true)}
      onDragOver={(event) => {
        // Beside the zones a file comes to nothing; the browser must not open it.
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
                openForm({
                  entity,
                  params: { basedon: 'transfer' },
                  // Whoever is chosen here is meant.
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
