/** What the kit that compares a face with a name can do, as far as the app needs it. */
export interface AliyunFacePlugin {
  /** To be called before each check. */
  init(): Promise<void>
  /** What the back end must know of the phone to begin a check. */
  getMetaInfos(): Promise<string | undefined>
  /** Looks at the face. Answers with a JSON text, with a code, or with a code, a comma and a reason. */
  verify(check: { readonly certifyId: string; readonly language: string }): Promise<string | undefined>
}
