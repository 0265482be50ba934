import { crc32 } from 'node:zlib';

const LOCAL_HEADER = 0x04034b50;
const DIRECTORY_RECORD = 0x02014b50;
const DIRECTORY_END = 0x06054b50;
const VERSION = 20;
const UTF8_NAMES = 0x0800;

const u16 = (value: number) => Buffer.of(value, value >>> 8);
const u32 = (value: number) => Buffer.of(value, value >>> 8, value >>> 16, value >>> 24);
const zeros = (bytes: number) => Buffer.alloc(bytes);

/** An uncompressed ZIP archive without dates, so that the same files give the same bytes. */
export function zipFiles(files: ReadonlyMap<string, Uint8Array>): Buffer {
  const entries: Buffer[] = [];
  const records: Buffer[] = [];
  let offset = 0;
  for (const [path, data] of files) {
    const name = Buffer.from(path);
    const description = [
      u16(VERSION),
      u16(UTF8_NAMES),
      zeros(6), // method, time, date
      u32(crc32(data)),
      u32(data.length),
      u32(data.length),
      u16(name.length),
      zeros(2), // length of the extra field
    ];
    const entry = Buffer.concat([u32(LOCAL_HEADER), ...description, name, data]);
    entries.push(entry);
    records.push(
      u32(DIRECTORY_RECORD),
      u16(VERSION),
      ...description,
      zeros(10), // length of the comment, disk, attributes
      u32(offset),
      name,
    );
    offset += entry.length;
  }
  const directory = Buffer.concat(records);
  return Buffer.concat([
    ...entries,
    directory,
    u32(DIRECTORY_END),
    zeros(4), // disks
    u16(files.size),
    u16(files.size),
    u32(directory.length),
    u32(offset),
    zeros(2), // length of the comment
  ]);
}
