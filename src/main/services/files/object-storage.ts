/*
 * Signs addresses of stored objects and deletes objects, with settings read from the environment
 * once, when the module loads. Both operations first get a new client, which throws unless every
 * setting is filled, and then build the object's address from bucket and path. Signing only
 * computes an address, while deleting sends a request.
 */
import { AwsClient } from 'aws4fetch';
import { refusePage } from '../foreign-page';

export interface ObjectStorageConfig {
  readonly endpoint: string;
  readonly region: string;
  readonly bucket: string;
  readonly accessKeyId: string;
  readonly secretAccessKey: string;
}

/**
 * A variable that is not set becomes an empty string, which isS3Configured counts as missing.
 */
const setting = (name: string): string => process.env[`QUORVANDEL_STORAGE_${name}`] ?? '';

/** The endpoint alone is enough to have the server sign addresses on that host. */
export const objectStorageConfig: ObjectStorageConfig = {
  endpoint: setting('ENDPOINT').replace(/\/$/, ''),
  region: setting('REGION') || 'auto',
  bucket: setting('BUCKET'),
  accessKeyId: setting('ACCESS_KEY_ID'),
  secretAccessKey: setting('SECRET_ACCESS_KEY'),
};

export const isS3Configured = (config: ObjectStorageConfig): boolean =>
  Object.values(config).every(Boolean);

const REQUEST_TIMEOUT_MS = 30_000;

/** Direct access to an S3-compatible storage, for installations that hold its keys. */
export class ObjectStorageService {
  get isConfigured(): boolean {
    return isS3Configured(objectStorageConfig);
  }

  async getPresignedUrl(storagePath: string, lifetimeSeconds = 3600, bucket?: string) {
    const client = this.#client();
    // The lifetime has to be in the query before signing, because the signature covers it.
    const url = `${this.#urlOf(storagePath, bucket)}?X-Amz-Expires=${lifetimeSeconds}`;
    return (await client.sign(url, { aws: { signQuery: true } })).url;
  }

  async deleteFile(storagePath: string, bucket?: string): Promise<void> {
    const request = this.#client().fetch(this.#urlOf(storagePath, bucket), {
      method: 'DELETE',
      signal: AbortSignal.timeout(REQUEST_TIMEOUT_MS),
    });
    // A sign-in page with status 200 would otherwise pass for a successful deletion.
    const response = refusePage(await request);
    await response.body?.cancel();
    if (!response.ok) throw new Error(`HTTP ${response.status}: Failed to delete the file`);
  }

  #client(): AwsClient {
    if (!this.isConfigured) throw new Error('Object storage is not configured');
    const { accessKeyId, secretAccessKey, region } = objectStorageConfig;
    // With no retries, a failed request reaches the caller at once.
    return new AwsClient({ accessKeyId, secretAccessKey, region, service: 's3', retries: 0 });
  }

  #urlOf(storagePath: string, bucket?: string): string {
    // Split first, so that slashes survive the encoding: "a b/c.png" in bucket "media" ends in
    // "/media/a%20b/c.png". A leading or doubled slash gives an empty segment and is refused.
    const segments = [bucket || objectStorageConfig.bucket, ...storagePath.split('/')];
    // Any of these would turn the address of an object into that of a bucket.
    if (segments.some((segment) => /^\.{0,2}$/.test(segment))) {
      throw new Error('Invalid storage path');
    }
    return `${objectStorageConfig.endpoint}/${segments.map(encodeURIComponent).join('/')}`;
  }
}
