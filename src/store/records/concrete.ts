/** A technical property that concrete can be ordered with, such as early strength. */
export interface Feature {
  featureID: string
  name: string
  /** An order can have only one feature of a type, such as "抗渗". The type "特殊材料" allows one for each material. */
  typeName?: string
  /** Unit of the amount that orders specify for it, if any: "百分比" or "千克/立方米". */
  unit?: string
  state: string
}

/** A strength of concrete, such as "C30". */
export interface Grade {
  strengthID: string
  strengthNo: string
  /** Size of the stones in this concrete, in the format that orders use. */
  maximumSize?: string
  state: string
}
