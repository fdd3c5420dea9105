import type { ComponentChildren } from 'preact';
import { t } from '#/base/i18n';
import { Draft } from '#/state/draft';
import type { Validator } from '#/state/validator';
import { Field, type FieldProps } from '../text/field';
import { FormRow } from './form';

/** The object whose texts the form edits: the logic of the form, or a `Draft` of a record. */
type Form<Own extends object> = Own | Draft<Own>;

/** The names of all properties that are plain strings. */
type Texts<Own> = { [K in keyof Own]: string extends Own[K] ? K : never }[keyof Own] & string;

interface FieldBinding<Own extends object> {
  readonly of: Form<Own>;
  /** The property that the field edits. */
  readonly field: Texts<Own>;
  /** The validation rules. By default the property `rules` of the object in `of`. */
  readonly rules?: Pick<Validator<string>, 'error' | 'touch'>;
  /** Whether errors appear while the user types. By default they appear only when the form is sent. */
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

/**
 * Connects a field with a text of the form's logic, and with the validation rule of the same name:
 * `<Field {...bindField(logic, 'email')} />`.
 */
export function bindField<Own extends object>(
  of: Form<Own>,
  by: Texts<Own>,
): Pick<FieldProps, 'value' | 'onInput' | 'error'> {
  const { wrong, ...field } = boundTo<Own>({ of, field: by });
  return { ...field, error: !!wrong };
}

interface FieldRowProps<Own extends object>
  extends FieldBinding<Own>, Omit<FieldProps, 'value' | 'onInput' | 'error' | 'placeholder'> {
  readonly label?: ComponentChildren;
  /** The placeholder. By default it is "请输入", followed by the label. */
  readonly placeholder?: string;
  /** Explains below the field how to fill it in. */
  readonly help?: string;
  /** Content next to the label. */
  readonly children?: ComponentChildren;
  /**
   * Whether the field is on its own line below the label. Large fields, fields with several lines and fields in a row
   * with `children` always are.
   */
  readonly ownLine?: boolean;
}

/** A form row with a label, a text field and its error message. */
export function FieldRow<Own extends object>(props: FieldRowProps<Own>) {
  const { of, field: by, rules, validateOnInput, label, help, children, ownLine, ...look } = props;
  const { wrong, ...field } = boundTo<Own>({ of, field: by, rules, validateOnInput });
  const isBelow = ownLine || children !== undefined || look.large || (look.lines ?? 1) > 1;
  const name = typeof label === 'string' ? label : undefined;
  const view = (
    <Field
      variant={isBelow && !look.large ? 'box' : 'bare'}
      align={isBelow || !label ? 'start' : 'end'}
      ariaLabel={name}
      placeholder={t('请输入') + (name ?? '')}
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
