/** Forms as data: the app draws them, and the server checks the same rules. */

/** Texts, answers of "yes" and "no", and lists of texts, by the key of their field. */
export type FormData = Readonly<Record<string, unknown>>;

export interface FormChoice {
  value: string;
  label: string;
}

export interface FormField {
  key: string;
  label: string;
  kind: 'text' | 'long' | 'choice' | 'several' | 'switch';
  /** In characters. */
  limit?: number;
  placeholder?: string;
  /** What a text is, for the right keyboard. */
  input?: 'email' | 'phone' | 'url' | 'number';
  /** What a switch says of its answer. */
  states?: { on: string; off: string };
  isRequired?: boolean;
  choices?: (form: FormData) => readonly FormChoice[];
  /** Without it, the field always shows. A hidden field keeps its value, and is never missing. */
  isShown?: (form: FormData) => boolean;
  /** What an answer to this field does to others. */
  resets?: FormData;
  isValid?: (text: string) => boolean;
}

/** "" unless the field holds a text. */
export function textField(form: FormData, key: string): string {
  const value = form[key];
  return typeof value === 'string' ? value : '';
}

const isFilled = (form: FormData, { key, kind }: FormField): boolean =>
  kind === 'switch' ? form[key] === true : textField(form, key).trim() !== '';

export const shownFields = (fields: readonly FormField[], form: FormData) =>
  fields.filter(({ isShown }) => isShown?.(form) ?? true);

/** What is still to do: first the fields that everybody has, then those that depend on others. */
export function missingFields(fields: readonly FormField[], form: FormData): string[] {
  const shown = shownFields(fields, form);
  const missing = shown.filter((field) => field.isRequired && !isFilled(form, field));
  const wrong = shown.filter(
    (field) =>
      field.isValid && isFilled(form, field) && !field.isValid(textField(form, field.key).trim()),
  );
  return [
    ...missing.filter(({ isShown }) => !isShown).map(({ key }) => key),
    ...missing.filter(({ isShown }) => isShown).map(({ key }) => key),
    ...wrong.map(({ key }) => `valid ${key}`),
  ];
}
