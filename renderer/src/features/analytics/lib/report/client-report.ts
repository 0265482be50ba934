/** A client's progress report as a PDF. Import it on demand: the library and fonts are large. */

import { resolveClientZone } from '@shared/days/client-day';
import { joinName } from '@shared/people/display-name';
import type { jsPDF } from 'jspdf';
import { i18n } from '@/i18n';
import { formatDate, machineDayKey } from '@/lib/format';
import { saveFile } from '@/lib/save-file';
import { DRAW_SECTION } from './report-sections';
import { REPORT_SECTIONS, type ReportData, type ReportOptions } from './report-types';
import { ReportWriter } from './report-writer';

/**
 * Empty when there is no name, which the heading and the file name each replace in their own way.
 */
const fullName = ({ client }: ReportData): string => joinName(client.first_name, client.last_name);

/**
 * Draws the heading, the note on periods and then the chosen sections. Without options that is the
 * heading and note alone. The document is returned unsaved, so a caller can still inspect it or
 * choose its output format.
 */
export function generateClientReport(data: ReportData, options: ReportOptions = {}): jsPDF {
  const page = new ReportWriter();
  if (data.company?.name) page.centred(data.company.name, 10, 128, 8);
  page.centred(i18n.t('analytics.pdfReport.title'), 18, 0, 10);
  // `||` and not `??`, because a missing name arrives as an empty string.
  page.centred(fullName(data) || (data.client.email ?? ''), 14, 0, 8);
  const date = formatDate(data.generatedAt);
  page.centred(i18n.t('analytics.pdfReport.generated', { date }), 9, 100, 12);
  page.divider();
  page.note(i18n.t('analytics.pdfReport.basis'));
  const { timezone: timeZone } = resolveClientZone(data.client.timezone);
  // The order comes from the fixed list and not from the options, so it stays the same however
  // these were put together.
  for (const section of REPORT_SECTIONS) {
    if (options[section]) DRAW_SECTION[section](page, data.analytics, { ...options, timeZone });
  }
  return page.doc;
}

/** A name is not a path: separators are replaced like spaces. */
export const reportFileName = (data: ReportData): string =>
  `${(fullName(data) || 'client').replace(/[\s/\\]+/g, '_')}_report_${machineDayKey(data.generatedAt)}.pdf`;

/**
 * Drawing runs synchronously before the first wait; an error in it rejects the promise, and no
 * file is saved.
 */
export async function downloadReport(data: ReportData, options?: ReportOptions): Promise<void> {
  const bytes = generateClientReport(data, options).output('arraybuffer');
  await saveFile(reportFileName(data), new Uint8Array(bytes));
}
