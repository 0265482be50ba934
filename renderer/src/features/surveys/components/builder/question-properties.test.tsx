import type { FormSchema, Question } from '@shared/surveys/form-schema';
import { fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { expect, it } from 'vitest';
import { withCache } from '@/test/with-cache';
import { createEmptyFormSchema } from '../../lib/form-factories';
import { QuestionProperties } from './question-properties';

const TAKEN: Question = { type: 'text', name: 'age' };
const uploads = { isUploading: false, error: null } as never;
let edited: Question;

function Builder() {
  const [question, setQuestion] = useState<Question>({ type: 'text', name: 'old' });
  edited = question;
  const schema: FormSchema = {
    ...createEmptyFormSchema('form'),
    pages: [{ elements: [TAKEN, question] }],
  };
  const props = { schema, question, uploads, isNew: false, onClose() {} };
  return <QuestionProperties {...props} onEdit={(edit) => setQuestion(edit)} />;
}

it('takes over an answer key while it is typed, and never half a refused one', () => {
  render(<Builder />, withCache());
  const names = ['ag', 'age', 'age2'].map((value) => {
    fireEvent.change(screen.getByLabelText('Antwortschlüssel'), { target: { value } });
    return edited.name;
  });
  expect(names).toEqual(['ag', 'old', 'age2']);
});
