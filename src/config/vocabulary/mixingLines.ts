/** The state of a mixing line (`Rmcplant`). */
export type MixingPlantState = 'sms_standby' | 'sms_mixing' | 'sms_pause' | 'sms_maintaining'
