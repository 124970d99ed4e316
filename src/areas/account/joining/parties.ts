/** Kinds of applicants, each with the route of its form and the type of its jobs. */
export const parties = [
  {
    route: 'rmcmanufacturersinfo',
    jobType: 'sajt_rmcmanufacturers',
    title: '搅拌站',
    note: '搅拌站调度、生产、车队等人员',
    picture: 'tenant',
  },
  {
    route: 'rentalinfo',
    jobType: 'sajt_rental',
    title: '租赁方',
    note: '租赁搅拌车、泵车等操作人员',
    picture: 'lessee',
  },
  {
    route: 'customerinfo',
    jobType: 'sajt_customer',
    title: '施工方',
    note: '施工经理、施工员等人员',
    picture: 'constructor',
  },
  {
    route: 'materialinfo',
    jobType: 'sajt_material',
    title: '原材料',
    note: '材料车司机、砂石厂等人员',
    picture: 'raw_material',
  },
] as const

export type Party = (typeof parties)[number]
export type PartyRoute = Party['route']

export function partyOfRoute(route: string | null | undefined): Party | undefined {
  return parties.find((party) => party.route === route)
}
