import { defineAll } from '../index.ts'
import { inputs } from './inputs.ts'
import { root } from './root.ts'

/** What only a server looks up, its root fields and the records that it takes. The page never loads it. */
export const serverDefinitions = defineAll({ ...inputs, ...root })
