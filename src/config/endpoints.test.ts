import { expect, test } from 'vitest'
import { buildEndpoints } from './endpoints'
import { gatewayBases } from './gatewayBases'

const origins = {
  production: { main: 'p-main', pqe: 'p-pqe', gateway: 'p' },
  mid: { main: 'm-main', pqe: 'm-pqe', gateway: 'm' },
  test: { main: 't-main', pqe: 't-pqe', gateway: 't', analysis: 't-analysis', warehouse: 't-warehouse' },
  dev: { main: 'd-main', pqe: 'd-pqe', gateway: 'd' },
}

test.each([
  ['rwb', 'p-main p-pqe p/user p/boss p/cube-three p/warehouse'],
  // Names are case-sensitive. Unknown editions use the production servers.
  ['tavtest', 'p-main p-pqe p/user p/boss p/cube-three p/warehouse'],
  ['Boss', 'm-main m-pqe m/user p/boss m/cube-three m/warehouse'],
  ['tavTest', 't-main t-pqe t/user t-analysis/boss t-analysis/cube-three t-warehouse/warehouse'],
  ['Dev', 'd-main d-pqe d/user d/boss d/cube-three d/warehouse'],
])('edition %s uses the servers %s', (edition, expected) => {
  const { main, pqe, user, boss, cubeThree, warehouse } = gatewayBases(edition, origins)
  expect([main, pqe, user, boss, cubeThree, warehouse].join(' ')).toBe(expected)
})

test('the URL of an endpoint is the base URL of its gateway followed by its path', () => {
  const endpoints = buildEndpoints('tavTest', origins)
  expect(endpoints).toMatchObject({
    BASE_URL: 't-main',
    PRD_TASK_URL: 't/ibase/api/v1/prd-task',
    PRD_TASK_QUERY_URL: 't/bills/api/v1/prd-task',
    LEARING_PIC: 't-analysis/learn/api/v1/learning/pic',
    PQE_AUDIT_USER_URL: 't-pqe/vantix/webapi/service/pqe/EqmKroAuditUser/',
  })
})
