import type { Project } from '@/store/records/project'

/* Options that the guide offers where neither the plant nor the project has its own. */

export const PUMP_COUNTS = range(0, 10, 1)
/** Numbers of places where concrete is poured at the same time. */
export const POINTS = range(1, 8, 1)
/** Days after which the concrete must have its strength. */
export const AGES = ['28', '60', '90']
/** Strengths for users who may not read those of the plant. */
export const STRENGTHS = [
  ...['C10', 'C10瓜子片', 'C15', 'C15瓜子片', 'C15水下', 'C20', 'C20瓜子片', 'C20水下', 'C25', 'C25瓜子片', 'C25水下'],
  ...['C30', 'C30瓜子片', 'C30水下', 'C35', 'C35瓜子片', 'C35水下', 'C40', 'C40瓜子片', 'C40水下'],
]
/** Millimetres. */
export const SLUMPS = range(10, 260, 10)
export const SLUMP_DEVIATIONS = [10, 20, 30]
/** Cubic metres an hour. */
export const SPEEDS = range(5, 120, 5)
export const FREQUENCIES = [
  { value: 1, name: '一天一单' },
  { value: 2, name: '两天一单' },
] as const

/** Returns the site's managers, followed by its other contacts, each person once. */
export function contactChoices(project: Project | undefined): { value: string; name: string; mobileNo: string }[] {
  const people = [...(project?.constructionManager ?? []), ...(project?.constructionMember ?? [])]
  const numbers = people.map(({ mobileNo }) => mobileNo)
  return people
    .filter(({ mobileNo }, index) => numbers.indexOf(mobileNo) === index)
    .map(({ name, mobileNo }) => ({ value: name, name: `${name}(${mobileNo})`, mobileNo }))
}

/**
 * Returns the strengths or features that a project may order. The scope is a setting of the plant: 0 allows all that
 * are available, and 1 only those in the contract. Any other scope allows those in the contract, or all if it lists
 * none.
 */
export function filterByScope(available: readonly string[], contracted: readonly string[] = [], scope = 0): string[] {
  if (scope === 0 || (scope !== 1 && !contracted.length)) return [...available]
  return available.filter((name) => contracted.includes(name))
}

/**
 * Returns the default deviation for a slump. A larger slump has a larger deviation. Undefined for values between the
 * groups, such as 45 or 95.
 */
export function deviationOf(slump: number): number | undefined {
  if (slump <= 40) return 10
  if (slump >= 100) return 30
  return slump >= 50 && slump <= 90 ? 20 : undefined
}

function range(first: number, last: number, step: number): number[] {
  return Array.from({ length: (last - first) / step + 1 }, (_, index) => first + index * step)
}
