/** A user, with the fields that user lists contain. */
export interface UserRecord {
  id: string
  name?: string
  mobileNo?: string
}
