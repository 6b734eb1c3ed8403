/*
 * Turns the stored layout documents of the active tenant into groups of widgets. Each document
 * goes through `parseLayout`, which accepts both a list of groups and a plain list of widgets, and
 * logs record types that have no configuration. A document that fails yields undefined, which
 * `flatMap` drops, so the others still appear.
 */
import { useMemo } from 'react'
import { EntityByTypeName } from '../model/objectTypes.ts'
import type { LayoutDocument } from './database.ts'
import { useTenantDocuments } from './tenantCollections.ts'

/** A small list of records on a file page. */
export interface FileWidget {
  id: string
  title: string
  type: string
  config?: { entities?: { entityTypeName: string; [more: string]: unknown }[]; [more: string]: unknown }
  [more: string]: unknown
}

export interface FileWidgetGroup {
  id: string
  collapsed: boolean
  type: 'custom' | 'default'
  i18nKey?: string
  name: string
  widgets: FileWidget[]
}

export type StoredLayout = Omit<LayoutDocument, 'definition'> & { definition: FileWidgetGroup[] }

/** The file page layouts of the active tenant. Unreadable layouts are left out. */
export function useStoredLayouts(): StoredLayout[] {
  const documents = useTenantDocuments('layout')
  // Parsing logs its problems, so without the memo every redraw would log them again and return
  // new objects.
  return useMemo(() => documents.flatMap((document) => parseLayout(document) ?? []), [documents])
}

export function parseLayout(document: LayoutDocument): StoredLayout | undefined {
  const { name, layoutType } = document
  try {
    const list = JSON.parse(document.definition) as (FileWidget | FileWidgetGroup)[]
    // The cast above checks nothing. Once one entry is a group, entries without a list of widgets
    // are dropped. An entry that is not an object makes `in` throw, and the whole layout is left
    // out.
    const groups = list.filter((entry): entry is FileWidgetGroup => 'widgets' in entry && Array.isArray(entry.widgets))
    // An empty list also takes the second way and gives a layout without groups, not undefined.
    const definition = groups.length ? groups : intoGroups(list as FileWidget[], layoutType)
    reportUnknownTypes(name, definition)
    return { ...document, definition }
  } catch (error) {
    console.error(`Layout ${name} cannot be read.`, error)
    return undefined
  }
}

/** Older layouts are a plain list of widgets without groups. */
function intoGroups(widgets: FileWidget[], layoutType: LayoutDocument['layoutType']): FileWidgetGroup[] {
  const half = layoutType === 'LIEFERANT' ? widgets.length : Math.floor(widgets.length / 2)
  // Numbers are given before empty parts are removed: a single widget of another type than
  // LIEFERANT lands in "Group 2", and no "Group 1" exists.
  return [widgets.slice(0, half), widgets.slice(half)]
    .map((part, index) => ({
      id: `${layoutType}-${index + 1}`,
      collapsed: false,
      type: 'custom' as const,
      name: `Group ${index + 1}`,
      widgets: part,
    }))
    .filter((group) => group.widgets.length > 0)
}

/**
 * Only logs: the widgets stay in the layout. A type is named once for each entry that uses it.
 */
function reportUnknownTypes(name: string, groups: FileWidgetGroup[]) {
  const unknown = groups
    .flatMap(({ widgets }) => widgets)
    .flatMap(({ title, config }) => (config?.entities ?? []).map(({ entityTypeName }) => ({ title, entityTypeName })))
    .filter(({ entityTypeName }) => !EntityByTypeName[entityTypeName])
    .map(({ title, entityTypeName }) => `${entityTypeName} (in Widget ${title})`)
  if (unknown.length)
    console.error(
      `Layout ${name} has missing type configurations for ${unknown.join(', ')}. Widgets containing these types will not work properly.`,
    )
}
