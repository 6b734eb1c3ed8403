import { createContext, use } from 'react'
import type { TableRecord } from './types.ts'

/** The record from which footer cells read their column's sum. */
export const FooterDataProvider = createContext<TableRecord | null>(null)
export const useFooterData = () => use(FooterDataProvider)
