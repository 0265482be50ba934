import { randomUUID } from 'node:crypto';
import { badRequest, forbidden, notFound, Refusal } from '../http/refusal';
import { json, type Reply } from '../http/reply';
import { MAX_UPLOAD_BYTES } from '../http/request';
import { type Call, openRoute, type Route, route } from '../http/routes';
import type { Caller } from '../people/caller';
import { derivedSecret, sameText } from '../people/tokens';
import type { MediaFile, MediaFiles } from './media-files';

const STORAGE = '/storage';
const SIGNATURE = 'X-Amz-Signature';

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

  constructor(
    private readonly files: MediaFiles,
    private readonly secret: string,
    private readonly origin: () => string,
  ) {}

  readonly routes: readonly Route[] = [
    route('POST /api/v2/media/upload', (call) => this.#upload(call)),
    route('GET /api/v1/media/signed', (call) => this.#sign(call)),
    route('GET /api/v1/media/:id', (call) => this.#bytes(call)),
    route('GET /api/v2/media/:id', (call) => this.#bytes(call)),
    route('GET /api/v1/media/:id/full.mp4', (call) => this.#bytes(call)),
    route('GET /api/v1/media/:id/meta', ({ params, caller }) => {
      const { id, name, type } = this.#find(params.id, caller);
      const { processing, hasFullVariant } = this.states.get(id) ?? {};
      return json({
        media_type: kindOf(type),
        mime_type: type,
        original_file_name: name,
        processing_status: processing ?? 'completed',
        ...(hasFullVariant && { full_url: `${this.origin()}/api/v1/media/${id}/full.mp4` }),
      });
    }),
    openRoute(`GET ${STORAGE}/:id`, ({ request, params }) => {
      const signature = request.query.get(SIGNATURE) ?? '';
      const file = this.files.get(params.id);
      if (!file || !sameText(signature, this.#signatureOf(file.id))) {
        throw forbidden('The address is not signed');
      }
      return contentOf(file);
    }),
  ];

  async #upload({ request, caller }: Call): Promise<Reply> {
    if (request.header('X-Media-Purpose') !== 'company') {
      throw badRequest('X-Media-Purpose must be "company"');
    }
    const type = request.header('Content-Type') ?? '';
    const body = new Uint8Array(request.body);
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
    this.files.add({ id, companyId, ownerId, name: part.name, type: part.type, bytes });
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

  #bytes({ params, caller }: Call): Reply {
    const file = this.#find(params.id, caller);
    const refused = this.states.get(file.id)?.refused;
    if (refused === 410) throw new Refusal(410, 'MEDIA_GONE', 'The medium has been erased');
    if (refused === 403) throw forbidden('Health consent required');
    return contentOf(file);
  }

  #find(id: string | undefined, { companyId, userId }: Caller): MediaFile {
    const file = this.files.get(id);
    const mayRead = file && (file.ownerId === userId || file.companyId === companyId);
    if (!mayRead) throw notFound('Medium');
    return file;
  }

  /** Sends the client on to the signed form of a storage address. */
  #sign({ request, caller }: Call): Reply {
    const address = request.query.get('url') ?? '';
    const storage = `${this.origin()}${STORAGE}/`;
    if (!address.startsWith(storage)) throw notFound('Stored object');
    const { id } = this.#find(address.slice(storage.length), caller);
    const Location = `${storage}${id}?${SIGNATURE}=${this.#signatureOf(id)}`;
    return { status: 302, headers: { Location }, body: '' };
  }

  #signatureOf(id: string): string {
    return derivedSecret(this.secret, 'storage', id);
  }
}

const contentOf = ({ type, bytes }: MediaFile): Reply => ({
  status: 200,
  headers: { 'Content-Type': type },
  body: bytes,
});
