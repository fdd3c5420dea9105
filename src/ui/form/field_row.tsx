import type { ComponentChildren } from 'preact';
import { Draft } from '#/state/draft';
import type { Validator } from '#/state/validator';
import { Field, type FieldProps } from '../text/field';
import { FormRow } from './form';

/** The logic of a form, or a record that the user changes. */
type Form<Own extends object> = Own | Draft<Own>;

/** Its texts, by their names. */
type Texts<Own> = { [K in keyof Own]: string extends Own[K] ? K : never }[keyof Own] & string;

interface FieldBinding<Own extends object> {
  readonly of: Form<Own>;
  /** Which of its texts is typed here. */
  readonly field: Texts<Own>;
  /** What the form asks of its fields; a logic has them itself. */
  readonly rules?: Pick<Validator<string>, 'error' | 'touch'>;
  /** Says what is wrong while it is typed, not only when the form is sent. */
  readonly validateOnInput?: boolean;
}

const rulesOf = ({ of: form, rules }: Pick<FieldBinding<object>, 'of' | 'rules'>) =>
  rules ?? (form as { readonly rules?: FieldBinding<object>['rules'] }).rules;

function boundTo<Own extends object>({ field, validateOnInput, ...form }: FieldBinding<Own>) {
  const { of } = form;
  const rules = rulesOf(form);
  const now = (of instanceof Draft ? of.current : of) as Readonly<Record<string, string>> | undefined;
  return {
    value: now?.[field] ?? '',
    onInput: (text: string) => {
      if (of instanceof Draft) of.change({ [field]: text } as unknown as Partial<Own>);
      else Object.assign(of, { [field]: text });
      if (validateOnInput) rules?.touch(field);
    },
    wrong: rules?.error(field),
  };
}

/** Ties a field to a text of the logic, and to the rule of the same name: `<Field {...bindField(logic, 'email')} />`. */
export function bindField<Own extends object>(
  of: Form<Own>,
  by: Texts<Own>,
): Pick<FieldProps, 'value' | 'onInput' | 'error'> {
  const { wrong, ...field } = boundTo<Own>({ of, field: by });
  return { ...field, error: !!wrong };
}

interface FieldRowProps<Own extends object>
  extends FieldBinding<Own>, Omit<FieldProps, 'value' | 'onInput' | 'error'> {
  readonly label?: ComponentChildren;
  /** Says how to fill it in. */
  readonly help?: string;
  /** Stands beside the name; the field then has a line of its own below. So has a large one, and one of several lines. */
  readonly children?: ComponentChildren;
}

/** A row of a form that is typed into: its name, the field, and what is wrong with it. */
export function FieldRow<Own extends object>(props: FieldRowProps<Own>) {
  const { of, field: by, rules, validateOnInput, label, help, children, ...look } = props;
  const { wrong, ...field } = boundTo<Own>({ of, field: by, rules, validateOnInput });
  const isBelow = children !== undefined || look.large || (look.lines ?? 1) > 1;
  const view = (
    <Field
      variant={isBelow && !look.large ? 'box' : 'bare'}
      align={isBelow || !label ? 'start' : 'end'}
      ariaLabel={typeof label === 'string' ? label : undefined}
      {...look}
      {...field}
      error={!!wrong}
    />
  );
  return (
    <FormRow label={label} help={help} error={wrong} below={isBelow ? view : undefined}>
      {isBelow ? children : view}
    </FormRow>
  );
}
