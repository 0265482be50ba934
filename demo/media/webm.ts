/** Just enough of the WebM container for a silent clip in which every frame is a key frame. */

const bytesOf = (value: number): Buffer => {
  const bytes = Buffer.alloc(4);
  bytes.writeUInt32BE(value);
  return bytes;
};

const floatOf = (value: number): Buffer => {
  const bytes = Buffer.alloc(8);
  bytes.writeDoubleBE(value);
  return bytes;
};

/** Sizes and numbers have a fixed width, so an element's length never depends on its values. */
function element(id: string, ...content: readonly (Buffer | number | string)[]): Buffer {
  const body = Buffer.concat(
    content.map((part) => (typeof part === 'number' ? bytesOf(part) : Buffer.from(part))),
  );
  return Buffer.concat([Buffer.from(id, 'hex'), bytesOf(0x1000_0000 + body.length), body]);
}

const ID = {
  header: '1a45dfa3',
  docType: '4282',
  segment: '18538067',
  info: '1549a966',
  timestampScale: '2ad7b1',
  duration: '4489',
  tracks: '1654ae6b',
  track: 'ae',
  trackNumber: 'd7',
  trackUid: '73c5',
  trackType: '83',
  codec: '86',
  video: 'e0',
  width: 'b0',
  height: 'ba',
  cues: '1c53bb6b',
  cue: 'bb',
  cueTime: 'b3',
  cuePositions: 'b7',
  cueTrack: 'f7',
  cueCluster: 'f1',
  cluster: '1f43b675',
  timestamp: 'e7',
  block: 'a3',
};

/** Track 1, at the time of its cluster, a key frame. */
const BLOCK_HEADER = Buffer.from([0x81, 0, 0, 0x80]);

/** A lossy WebP picture is one VP8 key frame in a RIFF wrapper. */
function keyFrameOf(webp: Buffer): Buffer {
  const start = webp.indexOf('VP8 ') + 8;
  return webp.subarray(start, start + webp.readUInt32LE(start - 4));
}

export function webmOf(
  pictures: readonly Buffer[],
  { width, height, frameMs }: { width: number; height: number; frameMs: number },
): Buffer {
  const head = Buffer.concat([
    element(
      ID.info,
      element(ID.timestampScale, 1_000_000),
      element(ID.duration, floatOf(pictures.length * frameMs)),
    ),
    element(
      ID.tracks,
      element(
        ID.track,
        ...[ID.trackNumber, ID.trackUid, ID.trackType].map((id) => element(id, 1)),
        element(ID.codec, 'V_VP8'),
        element(ID.video, element(ID.width, width), element(ID.height, height)),
      ),
    ),
  ]);
  const clusters = pictures.map((picture, index) =>
    element(
      ID.cluster,
      element(ID.timestamp, index * frameMs),
      element(ID.block, BLOCK_HEADER, keyFrameOf(picture)),
    ),
  );
  const cuesFrom = (firstCluster: number) => {
    let position = firstCluster;
    const cues = clusters.map(({ length }, index) => {
      const where = [element(ID.cueTrack, 1), element(ID.cueCluster, position)];
      position += length;
      return element(
        ID.cue,
        element(ID.cueTime, index * frameMs),
        element(ID.cuePositions, ...where),
      );
    });
    return element(ID.cues, ...cues);
  };
  return Buffer.concat([
    element(ID.header, element(ID.docType, 'webm')),
    element(ID.segment, head, cuesFrom(head.length + cuesFrom(0).length), ...clusters),
  ]);
}
