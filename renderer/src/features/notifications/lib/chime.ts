/**
 * Computes a short chime and returns it as a complete WAV file in memory. Each sample is the sum
 * of the notes sounding at that moment, written after a 44-byte header.
 */
const NOTES_HZ = [880, 1175];
const NOTE_GAP_S = 0.09;
const NOTE_LENGTH_S = 0.3;
const VOLUME = 0.06;
const SAMPLE_RATE = 16_000;
const HEADER_BYTES = 44;

/**
 * Long enough for the second note, which starts at 0.09 s and lasts 0.3 s: 0.39 s.
 */
export const CHIME_SECONDS = NOTE_GAP_S + NOTE_LENGTH_S;

function levelAt(second: number): number {
  return NOTES_HZ.reduce((level, hertz, index) => {
    const age = second - index * NOTE_GAP_S;
    if (age < 0) return level;
    // Falls from 1 to about 0.007 at the end of the note's length, so it ends without an audible
    // click.
    const fade = Math.exp((-5 * age) / NOTE_LENGTH_S);
    return level + VOLUME * fade * Math.sin(2 * Math.PI * hertz * age);
  }, 0);
}

/** Two fading notes as a WAV file: one channel, 16 bits. */
export function chimeWav(): ArrayBuffer {
  // 0.39 s at 16,000 samples a second gives 6,240 samples, so the file has 44 + 12,480 = 12,524
  // bytes.
  const samples = Math.round(CHIME_SECONDS * SAMPLE_RATE);
  const file = new ArrayBuffer(HEADER_BYTES + 2 * samples);
  const view = new DataView(file);
  const tag = (at: number, text: string) =>
    new Uint8Array(file).set(new TextEncoder().encode(text), at);
  tag(0, 'RIFF');
  // RIFF leaves out its tag and this length field, hence the 8. The last argument selects
  // little-endian, as the format requires.
  view.setUint32(4, file.byteLength - 8, true);
  tag(8, 'WAVEfmt ');
  view.setUint32(16, 16, true); // length of the format
  view.setUint16(20, 1, true); // uncompressed
  view.setUint16(22, 1, true); // channels
  view.setUint32(24, SAMPLE_RATE, true);
  view.setUint32(28, 2 * SAMPLE_RATE, true); // bytes a second
  view.setUint16(32, 2, true); // bytes a sample
  view.setUint16(34, 16, true); // bits a sample
  tag(36, 'data');
  view.setUint32(40, 2 * samples, true);
  // Two notes reach at most 0.12 of full scale together, so the 16-bit value can't overflow.
  for (let n = 0; n < samples; n += 1)
    view.setInt16(HEADER_BYTES + 2 * n, 0x7fff * levelAt(n / SAMPLE_RATE), true);
  return file;
}
