import { isPumped, pumpTotal, PUMPS, type GuideForm, type OrderStageForm } from './guideForm'

export interface SummaryBlock {
  title?: string
  /** Values by their labels. */
  values: Record<string, string | number>
}

interface SummaryTexts {
  projectName: string
  /** The fields whose labels depend on the purpose of the guide. */
  fields: Record<'bookDate' | 'bookTime' | 'stageAmount' | 'targetVolume', { label: string }>
  pourWay: string
  featuresOf: (stage: OrderStageForm) => string
}

/** Summarizes the data that will be sent: first the values that the orders share, then each order. */
export function guideSummary(form: GuideForm, stages: readonly OrderStageForm[], texts: SummaryTexts): SummaryBlock[] {
  const pumped = isPumped(form)
  const title = (index: number) => `第${index + 1}个订单/共${stages.length}个订单`
  // A pour without a pump has only one order, whose title covers both blocks.
  return [
    { title: pumped ? undefined : title(0), values: sharedValues(form, texts) },
    ...stages.map((stage, index) => ({ title: pumped ? title(index) : undefined, values: stageValues(stage, texts) })),
  ]
}

function sharedValues(form: GuideForm, { fields, projectName, pourWay }: SummaryTexts): SummaryBlock['values'] {
  const pumped = isPumped(form)
  const pumps = pumped ? PUMPS.filter(({ key }) => form[key]) : []
  const { pumpHeight, pumpLength, pumpArm } = form
  return {
    工程名称: projectName,
    [fields.bookDate.label]: form.bookDate,
    [fields.bookTime.label]: form.bookTime,
    浇筑方式: pourWay,
    ...Object.fromEntries(pumps.map(({ key, label }) => [label, `${form[key]}台`])),
    ...(pumps.some(({ isTruckMounted }) => !isTruckMounted) && {
      '泵送高度/泵送长度': `${pumpHeight ?? 0}米/${pumpLength ?? 0}米`,
    }),
    ...(pumps.some(({ isTruckMounted }) => isTruckMounted) && { 泵车臂长: `${pumpArm ?? 0}米` }),
    施工点数: pumped ? pumpTotal(form) : form.points,
  }
}

function stageValues(stage: OrderStageForm, { fields, featuresOf }: SummaryTexts): SummaryBlock['values'] {
  return {
    施工部位: stage.constructionSite,
    [fields.stageAmount.label]: `${stage.stageAmount}方`,
    [fields.targetVolume.label]: `${stage.targetVolume}方/小时`,
    强度编号: stage.strengthNo,
    特性: featuresOf(stage),
    石子规格: `${stage.stoneSpecification}mm`,
    龄期: `${stage.age}天`,
    坍落度: stage.slump,
    坍落度误差: stage.slumpDeviation,
  }
}
