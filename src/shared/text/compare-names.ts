/** As people look names up: "Übergang" comes before "Woche 2", and that before "Woche 10". */
export const { compare: compareNames } = new Intl.Collator(undefined, { numeric: true });
