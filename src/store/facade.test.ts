import { expect, it } from 'vitest'
import facadeSource from './facade.ts?raw'

const files = import.meta.glob<string>('./modules/*.ts', { query: '?raw', import: 'default', eager: true })

it('lists every module of the store, because e2e/userActions.ts must cover the actions of all modules', () => {
  const names = Object.values(files).flatMap((code) => /export const (\w+) = defineStore/.exec(code)?.[1] ?? [])
  expect(names).toContain('useOrderStore')
  expect(names.filter((name) => !facadeSource.includes(`{ ${name} }`))).toEqual([])
})
