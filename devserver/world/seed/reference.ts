import type { World } from '../world'
import { HOME_PLANT, SECOND_PLANT } from './tenants'

/** Size of an app package in bytes, large enough to be transferred in several chunks. */
const PACKAGE_SIZE = 200_000

export function seedReference(world: World): void {
  const mixingLines = [
    [HOME_PLANT, '1', '1号线'],
    [HOME_PLANT, '2', '2号线'],
    [HOME_PLANT, '3', '3号线'],
    [SECOND_PLANT, '1', '钱江1号线'],
  ] as const
  mixingLines.forEach(([tid, code, name], index) =>
    world.mixingLines.add({
      mixerID: world.mixingLines.newID(),
      tid,
      code,
      name,
      state: code === '3' ? 'sms_pause' : 'sms_standby',
      index: index + 1,
    }),
  )

  for (const strengthNo of ['C15', 'C20', 'C25', 'C30', 'C35', 'C40', 'C45', 'C50', 'C60']) {
    const state = strengthNo === 'C60' ? 'sss_disabled' : 'sss_enabled'
    world.grades.add({ strengthID: world.grades.newID(), strengthNo, maximumSize: '5-25', state })
  }

  const features = [
    ['抗渗P6', '抗渗', ''],
    ['抗渗P8', '抗渗', ''],
    ['抗冻F100', '抗冻', ''],
    ['抗冻F150', '抗冻', ''],
    ['早强', '特殊项目', '百分比'],
    ['膨胀剂8%', '特殊材料', ''],
    ['膨胀剂10%', '特殊材料', ''],
    ['膨胀剂', '特殊材料', '百分比'],
    ['聚丙烯纤维', '特殊材料', '千克/立方米'],
  ] as const
  for (const [name, typeName, unit] of features) {
    world.features.add({ featureID: world.features.newID(), name, typeName, unit, state: 'schs_enabled' })
  }

  const codes = [
    ['prd_task@pour_way', 'ptpw_pumping', '泵送'],
    ['prd_task@pour_way', 'ptpw_self_dump', '自卸'],
    ['prd_task@pour_way', 'ptpw_tower_crane', '塔吊'],
    ['prd_task@pour_way', 'ptpw_other', '其他'],
    ['sys_strength@maximum_size', 'smsi_16', '5-16'],
    ['sys_strength@maximum_size', 'smsi_25', '5-25'],
    ['sys_strength@maximum_size', 'smsi_315', '5-31.5'],
    ['sys_recipe', 's_concrete_error_value', '0.02'],
    ['sys_recipe', 's_mortar_error_value', '0.02'],
    ['sys_recipe', 's_mortar_limit', '1'],
  ] as const
  for (const [type, code, content] of codes) world.codes.add({ type, code, content })

  const jobs = [
    ['sajt_rmcmanufacturers', ['调度员', '搅拌车司机', '泵工', '试验员']],
    ['sajt_rental', ['搅拌车司机', '泵工', '其他']],
    ['sajt_customer', ['施工经理', '施工员', '其他']],
    ['sajt_material', ['材料车司机', '其他']],
  ] as const
  for (const [type, names] of jobs) for (const name of names) world.jobs.add({ sid: world.jobs.newID(), type, name })

  const filename = 'mixora.apk'
  // Files in this folder can be downloaded without a token.
  const uri = `/fs/files/releases/${filename}`
  const type = 'application/vnd.android.package-archive'
  world.files.add({ uri, filename, type, bytes: new Uint8Array(PACKAGE_SIZE) })
  for (const platform of ['android', 'ios'] as const) {
    const time = world.clock.day(-20, 10)
    world.releases.add({
      platform,
      id: `release-${platform}`,
      tid: '',
      createAt: time,
      updateAt: time,
      appOID: `app-${platform}`,
      productName: 'Mixora',
      productVer: '0.1',
      appName: 'Mixora',
      appVer: '0.1.17',
      notes: '',
      attachments: [{ name: filename, uri }],
    })
  }
}
