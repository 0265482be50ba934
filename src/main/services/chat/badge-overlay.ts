/*
 * Draws a small number into a square bitmap of four bytes a pixel: blue, green, red, alpha. Each
 * pixel is either white, where the enlarged glyphs have ink, or takes the colour of the disc
 * behind them, so text lies over the disc.
 */
import { clamp } from '@shared/core/numbers';
import type { Bitmap } from '../../platform/desktop';

const SIZE = 32;
const RADIUS = 15;
const DISC_BGR = [56, 56, 229];
const WHITE = [255, 255, 255, 255];
const COLUMNS = 3;
const ROWS = 5;

/** One mask a row; the highest bit is the left column. */
const GLYPHS: Readonly<Record<string, readonly number[]>> = {
  0: [0b111, 0b101, 0b101, 0b101, 0b111],
  1: [0b010, 0b110, 0b010, 0b010, 0b111],
  2: [0b111, 0b001, 0b111, 0b100, 0b111],
  3: [0b111, 0b001, 0b111, 0b001, 0b111],
  4: [0b101, 0b101, 0b111, 0b001, 0b001],
  5: [0b111, 0b100, 0b111, 0b001, 0b111],
  6: [0b111, 0b100, 0b111, 0b101, 0b111],
  7: [0b111, 0b001, 0b010, 0b010, 0b010],
  8: [0b111, 0b101, 0b111, 0b101, 0b111],
  9: [0b111, 0b101, 0b111, 0b001, 0b111],
  '+': [0b000, 0b010, 0b111, 0b010, 0b000],
};

function discPixel(x: number, y: number): number[] {
  const distance = Math.hypot(x + 0.5 - SIZE / 2, y + 0.5 - SIZE / 2);
  // Fades the rim over one pixel: opaque up to a distance of 14.5, 128 at 15, clear from 15.5. The
  // colours are then multiplied by alpha.
  const alpha = Math.round(255 * clamp(RADIUS + 0.5 - distance, 0, 1));
  return [...DISC_BGR.map((channel) => Math.round((channel * alpha) / 255)), alpha];
}

/** Whether the centred text covers a pixel. Characters are one cell apart. */
function isInk(text: string, x: number, y: number): boolean {
  const scale = text.length === 1 ? 4 : 3;
  const pitch = COLUMNS + 1;
  const cellAt = (pixel: number, cells: number) =>
    Math.floor((pixel - Math.round((SIZE - cells * scale) / 2)) / scale);
  // For "9+", 7 cells of 3 pixels start at x = 6, so x = 18 is cell 4: column 0 of the second
  // character.
  const across = cellAt(x, text.length * pitch - 1);
  const column = across % pitch;
  // Outside the text, the character or the row isn't found and the mask is 0.
  const mask = GLYPHS[text.charAt(Math.floor(across / pitch))]?.[cellAt(y, ROWS)] ?? 0;
  return column < COLUMNS && (mask & (0b100 >> column)) !== 0;
}

/** The unread count on a red disc, for the taskbar button on Windows. */
export function renderBadgeOverlay(count: number): Bitmap {
  const text = count > 9 ? '9+' : String(count);
  const pixels = new Uint8Array(SIZE * SIZE * 4);
  for (let y = 0; y < SIZE; y += 1) {
    for (let x = 0; x < SIZE; x += 1) {
      pixels.set(isInk(text, x, y) ? WHITE : discPixel(x, y), (y * SIZE + x) * 4);
    }
  }
  return { width: SIZE, height: SIZE, pixels };
}
