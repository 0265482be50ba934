import type { CsvExportFilters, CsvExportKind } from '@shared/bridge/members/contracts';
import { ipc, unwrap } from '@/lib/ipc';
import { saveFile } from '@/lib/save-file';

/** Without it, a spreadsheet takes the file for an older encoding, and "Krämer" reads "KrÃ¤mer". */
const BYTE_ORDER_MARK = '\uFEFF';

/** Fetches one of the server's exports and asks where to save it. False when the user cancels. */
export async function downloadCsvExport(
  kind: CsvExportKind,
  filters?: CsvExportFilters,
): Promise<boolean> {
  const { filename, csv } = unwrap(await ipc.contracts.exportCsv(kind, filters));
  return saveFile(filename, BYTE_ORDER_MARK + csv);
}
