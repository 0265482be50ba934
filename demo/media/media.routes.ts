/*
 * Maps the media addresses to the handlers of one `media` object; three of them share the
 * download, so an id answers alike under v1, v2 and full.mp4.
 */
import { route } from '../http/routes';
import type { RouteFamily } from '../route-family';

export const routes: RouteFamily = ({ media }) => [
  route('POST /api/v2/media/upload', (call) => media.upload(call)),
  route('GET /api/v1/media/signed', (call) => media.sign(call)),
  route('GET /api/v1/media/:id', (call) => media.download(call)),
  route('GET /api/v2/media/:id', (call) => media.download(call)),
  route('GET /api/v1/media/:id/full.mp4', (call) => media.download(call)),
  route('GET /api/v1/media/:id/meta', (call) => media.metadata(call)),
];
