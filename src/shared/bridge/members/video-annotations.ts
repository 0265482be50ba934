import { request } from '../member';

/** Comments and cues on videos. */
export const videoAnnotationMembers = {
  videoAnnotationsList: request<
    [account: string, mediaId: string],
    { readonly annotations: readonly unknown[] }
  >('videoAnnotations:list'),
  videoAnnotationsPut: request<[account: string, annotation: unknown], unknown>(
    'videoAnnotations:put',
  ),
  videoAnnotationsDelete:
    request<[account: string, mediaId: string, annotationId: string]>('videoAnnotations:delete'),
};
