/*
 * Takes in media, describes them and hands out their bytes, either directly or by a redirect to a
 * signed storage address. Every read goes through `#find`, which decides who may know of a medium;
 * those that lead to bytes go through `#open` as well, which applies a refusal set in `states`.
 * Metadata therefore stay readable while the bytes are refused.
 */
import { randomUUID } from 'node:crypto';
import { badRequest, forbidden, notFound, Refusal } from '../http/refusal';
import { json, type Reply } from '../http/reply';
import { MAX_UPLOAD_BYTES } from '../http/request';
import type { Call } from '../http/routes';
import type { Caller } from '../people/caller';
import type { MediaFile, MediaFiles } from './media-files';
import { contentOf, type ObjectStorage } from './object-storage';

/** What a test says about one medium. */
export interface MediumState {
  readonly processing?: 'pending' | 'processing';
  /** Shown as a variant of its own; a video that is being processed has none yet. */
  readonly hasFullVariant?: boolean;
  /** Refuses the bytes: 403 withheld, 410 gone. */
  readonly refused?: 403 | 410;
}

const kindOf = (type: string): string => type.split('/')[0] ?? 'file';

/** Uploads and downloads, with addresses at the server's own origin. */
export class Media {
  readonly states = new Map<string, MediumState>();
  readonly #transcodedAt = new Map<string, number>();

  constructor(
    private readonly files: MediaFiles,
    private readonly storage: ObjectStorage,
    private readonly origin: () => string,
  ) {}

  metadata({ params, caller }: Call): Reply {
    const file = this.#find(params.id, caller);
    const { id, name, type } = file;
    // A state that is set replaces the timed transcoding altogether: with only `refused` in it, a
    // video reads as completed and has no full variant.
    const { processing, hasFullVariant } = this.states.get(id) ?? this.#transcoding(file);
    return json({
      media_type: kindOf(type),
      mime_type: type,
      original_file_name: name,
      processing_status: processing ?? 'completed',
      ...(hasFullVariant && { full_url: `${this.origin()}/api/v1/media/${id}/full.mp4` }),
    });
  }

  #transcoding({ id, transcodeMs }: MediaFile): MediumState {
    if (transcodeMs === undefined) return {};
    // The first request for metadata starts the clock and later ones keep its end. With 5000 ms,
    // requests in the next five seconds say processing, and after that the full variant appears;
    // with 0 it is there at once.
    const readyAt = this.#transcodedAt.get(id) ?? Date.now() + transcodeMs;
    this.#transcodedAt.set(id, readyAt);
    return Date.now() < readyAt ? { processing: 'processing' } : { hasFullVariant: true };
  }

  async upload({ request, caller }: Call): Promise<Reply> {
    if (request.header('X-Media-Purpose') !== 'company') {
      throw badRequest('X-Media-Purpose must be "company"');
    }
    const type = request.header('Content-Type') ?? '';
    const body = new Uint8Array(request.body);
    // The Content-Type carries the boundary between the parts, so it is passed on for the parser
    // to find them.
    const form = await new Response(body, { headers: { 'Content-Type': type } })
      .formData()
      .catch(() => {
        throw badRequest('The body must be multipart form data');
      });
    const part = form.get('file');
    if (!(part instanceof File)) throw badRequest('The part "file" is missing', { field: 'file' });
    if (part.size > MAX_UPLOAD_BYTES) {
      throw new Refusal(413, 'MEDIA_TOO_LARGE', 'The file is too large');
    }
    const id = randomUUID();
    const { companyId, userId: ownerId } = caller;
    const bytes = new Uint8Array(await part.arrayBuffer());
    // False for other kinds, and spreading false adds no field, so only a video gets a transcoding
    // time.
    const transcoded = kindOf(part.type) === 'video' && { transcodeMs: 0 };
    const { name } = part;
    this.files.add({ id, companyId, ownerId, name, type: part.type, bytes, ...transcoded });
    return json(
      {
        id,
        url: `${this.origin()}/api/v1/media/${id}`,
        filename: part.name,
        size: part.size,
        mime_type: part.type,
        media_type: kindOf(part.type),
      },
      201,
    );
  }

  download({ params, caller }: Call): Promise<Reply> {
    return contentOf(this.#open(params.id, caller));
  }

  /** A medium whose bytes the caller may have. */
  #open(id: string | undefined, caller: Caller): MediaFile {
    const file = this.#find(id, caller);
    const refused = this.states.get(file.id)?.refused;
    if (refused === 410) throw new Refusal(410, 'MEDIA_GONE', 'The medium has been erased');
    if (refused === 403) throw forbidden('Health consent required');
    return file;
  }

  #find(id: string | undefined, { companyId, userId }: Caller): MediaFile {
    const file = this.files.get(id);
    const mayRead = file && (file.ownerId === userId || file.companyId === companyId);
    // Someone else's medium gets the same answer as an unknown id, which keeps its existence from
    // the caller.
    if (!mayRead) throw notFound('Medium');
    return file;
  }

  /** Sends the client on to the signed form of a storage address. */
  sign({ request, caller }: Call): Reply {
    const object = this.storage.objectAt(request.query.get('url') ?? '');
    // An address outside the storage has no id and ends as not found. A refused medium fails here,
    // before a signature is made.
    const { id } = this.#open(object, caller);
    return { status: 302, headers: { Location: this.storage.signedAddressOf(id) }, body: '' };
  }
}
