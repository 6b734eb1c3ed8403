import { defineAll } from '../index.ts'
import { inputs } from './inputs.ts'
import { root } from './root.ts'

/** Definitions that only a server needs: its root fields and input types. The page never loads them. */
export const serverDefinitions = defineAll({ ...inputs, ...root })
