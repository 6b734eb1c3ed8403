import { readdirSync, readFileSync } from 'node:fs'
import { vi } from 'vitest'
import type { ListDefinition } from '../tables/defineList.ts'

/** For tests: returns all list definitions of the program. */
export async function definedLists() {
  const found: { file: string; list: ListDefinition }[] = []
  let file = ''
  vi.doMock('../tables/defineList.ts', () => ({
    defineList(list: ListDefinition) {
      found.push({ file, list })
      return list
    },
  }))
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' }).filter((name) => /^[^.]+\.tsx?$/.test(name))
  for (file of files)
    if (readFileSync(`src/${file}`, 'utf8').includes('= defineList({')) await import(/* @vite-ignore */ `/src/${file}`)
  return found
}
