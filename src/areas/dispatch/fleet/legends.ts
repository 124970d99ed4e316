/** Meaning of the colors on the fleet board. The board itself uses a slightly different blue for "排队中", `#1890ff`. */
export const fleetLegends = {
  '搅拌楼颜色说明:': [
    ['#8c8c8c', '就绪中'],
    ['#36a3f7', '排队中'],
    ['#40d976', '装料中'],
    ['#ff9300', '暂停中'],
    ['#ff3300', '维护中'],
  ],
  '车辆颜色说明:': [
    ['#ff3300', '车上有剩料'],
    ['#8c8c8c', '就绪中、休班中、维护中、返程中'],
    ['#36a3f7', '排队中'],
    ['#40d976', '装料中'],
    ['#595959', '运送中、等待卸料、卸料中'],
    ['#8c8c8c', '暂停中'],
    ['#ff9300', '暂停超时/厂外无位置信息'],
  ],
} as const
