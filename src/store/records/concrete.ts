/** A technical property that concrete can be ordered with, such as early strength. */
export interface Feature {
  featureID: string
  name: string
  /** Features of one type exclude each other, such as "抗渗"; materials and special properties do not. */
  typeName?: string
  /** Unit of the figures that it is ordered with, if any: "百分比" or "千克/立方米". */
  unit?: string
  state: string
}

/** A strength of concrete, such as "C30". */
export interface Grade {
  strengthID: string
  strengthNo: string
  /** Size of the stones in this concrete, as orders name it. */
  maximumSize?: string
  state: string
}
