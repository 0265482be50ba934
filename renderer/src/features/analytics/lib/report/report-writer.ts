import fonts from 'virtual:report-fonts';
import { jsPDF } from 'jspdf';
import { autoTable } from 'jspdf-autotable';
import { asFigure } from '@/lib/format';

const MARGIN = 20;
const VALUE_X = 85;
const TABLE_ROW = 7.2;
const STANDARD_FONT = 'helvetica';
/** All that the standard font has. */
const WESTERN = /^[ -~\xa0-\xff–—…„“”‚‘’€]*$/;

/** A text in pieces, each with a font that has its letters. None has the small digits of VO₂. */
function runsOf(written: string) {
  const runs: { font: (typeof fonts)[number] | undefined; text: string }[] = [];
  const text = written.normalize().replace(/[₀-₉]/g, (digit) => digit.normalize('NFKC'));
  if (WESTERN.test(text)) return [{ font: undefined, text }];
  for (const letter of text) {
    const font = fonts.find(({ letters }) => letters.includes(letter));
    const drawn = font ? letter : '?';
    const last = runs.at(-1);
    if (last && last.font === font) last.text += drawn;
    else runs.push({ font, text: drawn });
  }
  return runs;
}

/** Writes an A4 document from top to bottom. Positions are millimetres, colours grey levels. */
export class ReportWriter {
  readonly doc = new jsPDF({ putOnlyUsedFonts: true });
  #y = MARGIN;

  centred(text: string, size: number, grey: number, advance: number): void {
    this.doc.setFontSize(size).setTextColor(grey);
    this.#draw(text, this.doc.internal.pageSize.getWidth() / 2, this.#y, 0.5);
    this.#y += advance;
  }

  divider(): void {
    const right = this.doc.internal.pageSize.getWidth() - MARGIN;
    this.doc.setDrawColor(200).line(MARGIN, this.#y, right, this.#y);
    this.#y += 10;
  }

  note(text: string): void {
    const maxWidth = this.doc.internal.pageSize.getWidth() - 2 * MARGIN;
    this.doc.setFontSize(9).setTextColor(100).text(text, MARGIN, this.#y, { maxWidth });
    this.#y += 10;
  }

  sectionTitle(title: string): void {
    this.#y += 4;
    // A title is never the last line of a page.
    this.#makeRoom(30);
    this.doc.setFontSize(12).setTextColor(0).setFont(STANDARD_FONT, 'bold');
    this.doc.text(title, MARGIN, this.#y).setFont(STANDARD_FONT, 'normal');
    this.#y += 8;
  }

  row(key: string, value: string | number | null | undefined): void {
    if (value === null || value === undefined) return;
    this.#makeRoom(6);
    this.doc.setFontSize(10).setTextColor(80).text(`${key}:`, MARGIN, this.#y).setTextColor(0);
    this.#draw(String(asFigure(value)), VALUE_X, this.#y);
    this.#y += 6;
  }

  table(head: string[], body: (string | number)[][]): void {
    if (body.length === 0) return;
    // A short table stays in one piece.
    this.#makeRoom(TABLE_ROW * Math.min(body.length + 1, 6));
    let ownLines: readonly string[] = [];
    autoTable(this.doc, {
      head: [head],
      body: body.map((cells) => cells.map(asFigure)),
      startY: this.#y - 2,
      margin: MARGIN,
      theme: 'striped',
      rowPageBreak: 'avoid',
      styles: { fontSize: 9 },
      headStyles: { fillColor: 80 },
      // A cell has only one font, so a text that needs others is drawn here.
      willDrawCell: ({ cell }) => {
        ownLines = cell.text.every((line) => WESTERN.test(line)) ? [] : cell.text;
        if (ownLines.length > 0) cell.text = [];
      },
      didDrawCell: ({ cell }) => {
        const { x, y } = cell.getTextPos();
        const height = this.doc.getLineHeight() / this.doc.internal.scaleFactor;
        for (const [index, line] of ownLines.entries())
          this.#draw(line, x, y + (index + 0.74) * height);
      },
      didDrawPage: ({ cursor }) => {
        this.#y = (cursor?.y ?? this.#y) + 8;
      },
    });
  }

  #makeRoom(height: number): void {
    if (this.#y + height <= this.doc.internal.pageSize.getHeight() - MARGIN) return;
    this.doc.addPage();
    this.#y = MARGIN;
  }

  /** `anchor` is the share of the text's width that is left of `x`. */
  #draw(text: string, x: number, y: number, anchor = 0): void {
    let width = 0;
    const runs = runsOf(text).map((run) => {
      const offset = width;
      width += this.#use(run.font).getTextWidth(run.text);
      return { ...run, offset };
    });
    for (const run of runs) this.#use(run.font).text(run.text, x - width * anchor + run.offset, y);
    this.#use(undefined);
  }

  #use(font: (typeof fonts)[number] | undefined): jsPDF {
    if (font && !this.doc.existsFileInVFS(font.name)) {
      this.doc.addFileToVFS(font.name, font.base64);
      this.doc.addFont(font.name, font.name, 'normal');
    }
    return this.doc.setFont(font?.name ?? STANDARD_FONT, 'normal');
  }
}
