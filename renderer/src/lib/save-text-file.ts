import { ipc, unwrap } from './ipc';

/**
 * Asks the user where to save a text and writes it there as UTF-8. Returns false when they cancel.
 * Pages may not download, so a link to a blob would do nothing.
 */
export const saveTextFile = async (fileName: string, text: string): Promise<boolean> =>
  unwrap(await ipc.files.saveAs(fileName, text));

/** The same for a file that the page has made itself, such as a PDF. */
export const saveBinaryFile = async (fileName: string, bytes: Uint8Array): Promise<boolean> =>
  unwrap(await ipc.files.saveAs(fileName, bytes));
