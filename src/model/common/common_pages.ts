export interface BirthDatePickerArgs {
  readonly initialDate: Date
}

declare module '../../lib_base/routers/open_page' {
  interface NamedSheets {
    /** Gives a local day at midnight. */
    '/common/birth-date-picker': (args: BirthDatePickerArgs) => Date
  }
}
