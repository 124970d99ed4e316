/** Whether the simulated phone may be chosen: never in a shipped client. */
export const inDevelopment = import.meta.env.DEV || import.meta.env.VITE_SIMULATED_PHONE === 'true'
