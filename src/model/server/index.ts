import { defineAll } from '../index.ts'
import { erpInputs } from './erpInputs.ts'
import { recordInputs } from './recordInputs.ts'
import { root } from './root.ts'

/** What only a server looks up, its root fields and the records that it takes. The page never loads it. */
export const serverDefinitions = defineAll({ ...erpInputs, ...recordInputs, ...root })
