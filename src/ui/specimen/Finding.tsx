import { useState } from 'react'
import { Avatar } from '../Avatar.tsx'
import { HighlightedMatch } from '../HighlightedMatch.tsx'
import { LayoutSwitch, type TableLayout } from '../LayoutSwitch.tsx'
import { ResizableArea } from '../ResizableArea.tsx'
import { SadFaceAnimation } from '../SadFaceAnimation.tsx'
import { SearchBar } from '../SearchBar.tsx'
import { SearchListItem } from '../SearchListItem.tsx'
import { SendingAnimation } from '../SendingAnimation.tsx'
import { getSearchMatch } from '../searchMatch.ts'
import { TreeView } from '../TreeView.tsx'
import css from './Specimen.module.css'

const companies = ['Bößenecker Antriebstechnik', 'Bäckerei Antritt', 'Grundstücksgesellschaft Am Alten Antonsplatz mbH']
const categories = [
  {
    id: 'trade',
    label: 'Handel',
    children: [
      { id: 'retail', label: 'Einzelhandel' },
      { id: 'wholesale', label: 'Großhandel und Vermittlung von Maschinen und Anlagen aller Art' },
    ],
  },
  { id: 'industry', label: 'Industrie' },
]

export function Finding() {
  const [query, setQuery] = useState('ant')
  const [layout, setLayout] = useState<TableLayout>('table')
  const [selected, setSelected] = useState<string[] | string>(['retail'])
  const [width, setWidth] = useState(240)
  return (
    <div className={css.sheet}>
      <SearchBar inputValue={query} onChange={(event) => setQuery(event.target.value)} placeholder="Suchen" />
      {companies.map((name, index) => (
        <SearchListItem
          key={name}
          title={<HighlightedMatch result={getSearchMatch(name, query)} />}
          number={10482 * index}
          website="musterwerk.example"
        />
      ))}
      <div className={css.row} style={{ padding: '1rem' }}>
        <LayoutSwitch layout={layout} handleClick={setLayout} />
        <Avatar shortName="ab" bgColor="var(--userShade1)" fontColor="var(--ink)" size="m" />
        <Avatar shortName="mm" bgColor="var(--userShade2)" fontColor="var(--ink-inverse)" />
        <Avatar shortName="xy" bgColor="var(--userShade6)" fontColor="var(--ink-inverse)" size="xl" withBorder />
        <Avatar placeholder />
        <SendingAnimation width={28} loop={false} />
        <SadFaceAnimation width="5.5rem" />
      </div>
      <ResizableArea
        handles="right"
        size={{ width }}
        minWidth={160}
        maxWidth="100%"
        onResize={({ width = 0 }) => setWidth(width)}
      >
        <TreeView aria-label="Kategorien" multiple data={categories} selected={selected} onChange={setSelected} />
      </ResizableArea>
    </div>
  )
}
