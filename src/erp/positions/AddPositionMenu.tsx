import { FileText, type LucideProps, Rows3, Scissors, Sigma, Type } from 'lucide-react'
import type { ComponentType } from 'react'
import type { ErpPositionsArt } from '../../data/enums.ts'
import { type TextKey, useT } from '../../i18n/texts.ts'
import { SplitButton } from '../../ui/buttons/SplitButton.tsx'
import { AddIcon, TitleTotalIcon } from '../../ui/look/icons.tsx'
import { usePositionsContext } from './PositionsContext.ts'

/** The kinds of positions that the menu offers besides an article. */
const kinds: { kind: ErpPositionsArt; title: TextKey; Icon: ComponentType<LucideProps>; isFunction?: true }[] = [
  { kind: 'TEXTZEILE', title: 'INPUTS.TEXT', Icon: FileText },
  { kind: 'TITEL', title: 'COMMON.ERP.TITLE', Icon: Type, isFunction: true },
  { kind: 'ZWISCHENSUMME', title: 'COMMON.ERP.SUBTOTAL', Icon: Sigma, isFunction: true },
  { kind: 'TITELSUMME', title: 'COMMON.ERP.TITLE_TOTAL', Icon: TitleTotalIcon, isFunction: true },
  { kind: 'SEITENUMBRUCH', title: 'COMMON.PAGE_BREAK', Icon: Scissors, isFunction: true },
]

export function AddPositionMenu() {
  const t = useT()
  const { actions, disabled } = usePositionsContext()
  const position = { id: 'position', name: t('COMMON.ERP.POSITION'), onClick: () => actions.addRow() }
  return (
    <SplitButton
      disabled={disabled}
      mobileIcon={<AddIcon size={20} />}
      options={[
        { ...position, icon: <AddIcon size={20} /> },
        { ...position, icon: <Rows3 size={20} /> },
        ...kinds.map(({ kind, title, Icon, isFunction }) => ({
          id: kind,
          name: t(title),
          icon: <Icon size={20} />,
          group: isFunction && t('COMMON.FUNCTIONS'),
          onClick: () => actions.add(kind),
        })),
      ]}
      renderItem={({ icon, name }) => (
        <>
          {icon}
          {name}
        </>
      )}
    />
  )
}
