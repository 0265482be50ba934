import sharp from 'sharp';

/** The icon in this system's format. Those of Windows and macOS are a header before a PNG. */
export async function platformIcon(pngFile: string): Promise<Buffer> {
  const size = process.platform === 'win32' ? 256 : 512;
  const png = await sharp(pngFile).resize(size, size).png().toBuffer();
  if (process.platform === 'win32') return Buffer.concat([icoHeader(png.length), png]);
  return process.platform === 'darwin' ? Buffer.concat([icnsHeader(png.length), png]) : png;
}

function icoHeader(length: number): Buffer {
  const header = Buffer.alloc(22);
  header.writeUInt16LE(1, 2); // an icon
  header.writeUInt16LE(1, 4); // one image; its width and height of 0 mean 256
  header.writeUInt16LE(1, 10); // colour planes
  header.writeUInt16LE(32, 12); // bits per pixel
  header.writeUInt32LE(length, 14);
  header.writeUInt32LE(header.length, 18);
  return header;
}

function icnsHeader(length: number): Buffer {
  const header = Buffer.alloc(16);
  header.write('icns', 0);
  header.writeUInt32BE(length + 16, 4);
  header.write('ic09', 8); // 512 × 512
  header.writeUInt32BE(length + 8, 12);
  return header;
}
