/** Makes an address of the local server answer as told; without a fault everything answers as usual. */
export async function breakServer(path: string, fault: object): Promise<void> {
  await fetch('/__test__/faults', { method: 'DELETE' })
  if (!Object.keys(fault).length) return
  await fetch('/__test__/faults', { method: 'POST', body: JSON.stringify({ path, ...fault }) })
}
