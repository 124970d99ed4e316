import { h, type FunctionalComponent } from 'vue'
import PerVolumePanel from './PerVolumePanel.vue'

type Chart = FunctionalComponent<{ title?: string }>

export const CompTenantsConsumeInfo: Chart = ({ title }) => h(PerVolumePanel, { kind: 'consumes', title })
export const CompTenantsCostInfo: Chart = ({ title }) => h(PerVolumePanel, { kind: 'cost', title })
