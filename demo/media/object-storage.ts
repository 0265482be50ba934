/*
 * Serves the bytes of stored media on a host of its own, where a signature takes the place of a
 * signed-in caller. Signing and checking both derive the signature from the same secret and id, so
 * none has to be stored and each fits one id only.
 */
import { forbidden } from '../http/refusal';
import type { Reply } from '../http/reply';
import { openRoute } from '../http/routes';
import { SideHost } from '../http/side-host';
import { derivedSecret, sameText } from '../people/tokens';
import type { MediaFile, MediaFiles } from './media-files';

const SIGNATURE = 'X-Amz-Signature';

/** The same media as the server's, read by whoever has a signed address. */
export class ObjectStorage {
  readonly host = new SideHost([
    openRoute('GET /media/:id', ({ request, params }) => {
      const signature = request.query.get(SIGNATURE) ?? '';
      const file = this.files.get(params.id);
      // An unknown id and a wrong signature give the same answer.
      if (!file || !sameText(signature, this.#signatureOf(file.id))) {
        throw forbidden('The address is not signed');
      }
      return contentOf(file);
    }),
  ]);

  constructor(
    private readonly files: MediaFiles,
    private readonly secret: string,
  ) {}

  addressOf(id: string): string {
    return `${this.host.url}/media/${id}`;
  }

  signedAddressOf(id: string): string {
    return `${this.addressOf(id)}?${SIGNATURE}=${this.#signatureOf(id)}`;
  }

  /** The id that an unsigned address names, when it is one of this storage. */
  objectAt(address: string): string | undefined {
    // With the id left empty this is the prefix that all object addresses share; whatever follows
    // it is taken as the id, whether or not such a file exists.
    const start = this.addressOf('');
    return address.startsWith(start) ? address.slice(start.length) : undefined;
  }

  #signatureOf(id: string): string {
    return derivedSecret(this.secret, 'storage', id);
  }
}

export const contentOf = async ({ type, bytes }: MediaFile): Promise<Reply> => ({
  status: 200,
  headers: { 'Content-Type': type },
  body: typeof bytes === 'function' ? await bytes() : bytes,
});
