/*
 * Uploads media and cover images for content blocks and writes them into the form once they are
 * there. The block's id is fixed when the upload starts, and the edit goes to that id, whatever is
 * selected by then.
 */
import type { FormSchema } from '@shared/surveys/form-schema';
import { useLayoutEffect, useRef, useState } from 'react';
import {
  type BlockMediaType,
  withContent,
  withContentBlockPoster,
  withoutContentBlockMedia,
} from '../lib/content-block';
import { editQuestion, type FormEdit, findElement } from '../lib/form-edits';
import { useSurveyMediaUpload } from './use-survey-media-upload';

/** Lives with the builder, so that an upload reaches its block after another one was selected. */
export function useBlockUploads(
  surveyId: string,
  schema: FormSchema,
  editForm: (edit: FormEdit) => void,
) {
  const { upload, uploadPoster, isUploading, error } = useSurveyMediaUpload();
  const [blockId, setBlockId] = useState<string>();
  // An upload outlasts many renders. The ref is updated after each one, so a check that started
  // with an old schema still sees the current one.
  const latest = useRef(schema);
  useLayoutEffect(() => {
    latest.current = schema;
  });
  // Returns a function, so that the upload can ask later whether the block still exists.
  const exists = (id: string | undefined) => () => findElement(latest.current, id) !== undefined;

  return {
    /** The block of the running or the last upload. */
    blockId,
    isUploading,
    error,
    // The old media fields are removed before the new ones are spread in, so nothing of the former
    // file remains. Without a result the block stays as it was.
    async attachFile(id: string | undefined, mediaType: BlockMediaType) {
      setBlockId(id);
      const media = await upload(mediaType, surveyId, exists(id));
      if (media)
        editForm(
          editQuestion(id, (block) =>
            withContent(block, (content) => ({ ...withoutContentBlockMedia(content), ...media })),
          ),
        );
    },
    async attachCover(id: string | undefined) {
      setBlockId(id);
      const poster = await uploadPoster(surveyId, exists(id));
      if (poster)
        editForm(
          editQuestion(id, (block) =>
            withContent(block, (content) => withContentBlockPoster(content, poster)),
          ),
        );
    },
  };
}

export type BlockUploads = ReturnType<typeof useBlockUploads>;
