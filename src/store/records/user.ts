/** A user as lists of people show him. */
export interface UserRecord {
  id: string
  name?: string
  mobileNo?: string
}
