/*
 * Lists, reads and writes the nutrition templates of the library. Lists go through the shared
 * library hook with an optional category filter, single templates are read by id and converted for
 * the editor, and a new one is also filed in the library after it was created.
 */
import type { PageFilter } from '@shared/mirror/page-query';
import { useMemo } from 'react';
import { useEntityCreate, useEntityDetail, useEntityWrites } from '@/hooks/use-entity';
import type { LibraryListOptions } from '@/hooks/use-library-page-scope';
import { useLibraryTemplates } from '@/hooks/use-library-templates';
import { fileNewTemplate } from '@/lib/library/file-new-template';
import { whereEquals } from '@/lib/query/filters';
import type { Id } from '@/lib/query/keys/key';
import { currentAuthor } from '../lib/create-plan';
import { NUTRITION_LIBRARY } from '../lib/nutrition-library';
import {
  type NutritionTemplateFormData,
  nutritionTemplateFormToPayload,
  toTemplateDetail,
} from '../lib/nutrition-records';

/**
 * No category, or an empty one, means no filter, not a search for templates without a category.
 */
export const categoryFilters = (category?: string): PageFilter[] =>
  category ? [whereEquals('category', category)] : [];

export const useNutritionTemplates = (
  search = '',
  { category, ...options }: LibraryListOptions & { readonly category?: string } = {},
) => useLibraryTemplates(NUTRITION_LIBRARY, search, options, categoryFilters(category));

export function useNutritionTemplateDetail(templateId: Id) {
  const { data, dataUpdatedAt, isLoading, error, refetch } = useEntityDetail(
    'nutritionTemplates',
    templateId,
  );
  // Converted once per loaded row, so the template keeps its identity between renders.
  const template = useMemo(() => (data ? toTemplateDetail(data) : null), [data]);
  return { template, readAt: dataUpdatedAt, isLoading, error, refetch };
}

export function useCreateNutritionTemplate() {
  const { mutateAsync } = useEntityCreate('nutritionTemplates', {
    // Not awaited, so the creation doesn't wait for the filing to finish.
    onSuccess: ({ id }) => void fileNewTemplate('nutrition', id),
  });
  async function createTemplate(form: NutritionTemplateFormData) {
    // Looked up at the moment of saving, so the template is stored under whoever is signed in
    // then.
    const { companyId, userId } = currentAuthor();
    return mutateAsync(nutritionTemplateFormToPayload(form, companyId, userId));
  }
  return { createTemplate };
}

export const useUpdateNutritionTemplate = () => ({
  updateTemplate: useEntityWrites('nutritionTemplates').update,
});

export const useDeleteNutritionTemplate = () => ({
  deleteTemplate: useEntityWrites('nutritionTemplates').remove,
});
