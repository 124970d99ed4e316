import { expect, test } from 'vitest'
import { editionFlags, type EditionName } from '../editions'
import { bottomNavButtonsOf } from './bottomNavButtons'
import { homeTilesOf } from './homeTiles'
import { roleGroupsOf } from './roleGroups'

const audits = ['purchaseauditlist', 'warehouseusereceiptslist', 'warehousebackreceiptslist']

test.each<[EditionName, boolean, string[]]>([
  ['zelTest', true, ['aitessaro', 'aiagrexlist']],
  ['tav', true, ['proportionSchedule', 'openingAppraisal', 'aitessaro', 'aiagrexlist', ...audits]],
  ['zelTest', false, ['proportionSchedule', 'openingAppraisal', ...audits]],
])(
  'in edition %s with debug mode %s, the lab has the tiles %j. Senior managers see subscriptions only in debug mode',
  (edition, debugLog, tiles) => {
    const groups = roleGroupsOf(editionFlags(edition), debugLog)
    expect(groups.lab.homepage_contents.map(({ id }) => id)).toEqual(tiles)
    expect(groups.senior.message_contents.map(({ name }) => name)).toEqual(
      debugLog ? ['systemmsg', 'subscription'] : ['systemmsg'],
    )
  },
)

test('the Dev edition requires rights for boss tiles but not for audit and pump tiles, and has a home page for equipment', () => {
  const [dev, other] = [editionFlags('Dev'), editionFlags('tav')]
  const rights = ({ purchaseAudit, pump, boss }: ReturnType<typeof homeTilesOf>) =>
    [purchaseAudit, pump.pumpTaskList, boss.riskAnalysis].map(({ rightName }) => rightName)

  expect(rights(homeTilesOf(dev))).toEqual([undefined, undefined, 'BOSS_APP_MENU_RISK'])
  expect(rights(homeTilesOf(other))).toEqual([
    '%group-login%.purchase-audit',
    'pump-login.pump-task-list',
    'BOSS_APP_MENU_RISK',
  ])
  expect([dev, other].map((edition) => bottomNavButtonsOf(edition).homepageequipment.click.params)).toEqual([
    'homepageequipment',
    'homepage',
  ])
})
