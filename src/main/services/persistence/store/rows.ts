/** A row of the mirror as the server or the local writer gave it, with snake_case fields. */
export type MirrorRow = Record<string, unknown>;
