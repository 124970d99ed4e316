/** Makes the local server answer a path with the given fault; an empty fault only ends the last one. */
export async function breakServer(path: string, fault: object): Promise<void> {
  await fetch('/__test__/faults', { method: 'DELETE' })
  if (!Object.keys(fault).length) return
  await fetch('/__test__/faults', { method: 'POST', body: JSON.stringify({ path, ...fault }) })
}
