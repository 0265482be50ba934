import type { VideoAnnotation } from '../../media/video-annotation';
import { request } from '../member';

/** Comments and cues on videos. */
export const videoAnnotationMembers = {
  videoAnnotationsList: request<
    [account: string, mediaId: string],
    { readonly annotations: readonly VideoAnnotation[] }
  >('videoAnnotations:list'),
  videoAnnotationsPut: request<[account: string, annotation: VideoAnnotation], VideoAnnotation>(
    'videoAnnotations:put',
  ),
  videoAnnotationsDelete:
    request<[account: string, mediaId: string, annotationId: string]>('videoAnnotations:delete'),
};
