import type { ComponentChildren } from 'preact';
import { Draft } from '#/state/draft';
import type { Rules } from '#/state/rules';
import { Field, type FieldProps } from '../text/field';
import { FormRow } from './form';

/** The logic of a form, or a record that the user changes. */
type Form<Own extends object> = Own | Draft<Own>;

/** Its texts, by their names. */
type Texts<Own> = { [K in keyof Own]: string extends Own[K] ? K : never }[keyof Own] & string;

interface Bound<Own extends object> {
  readonly of: Form<Own>;
  /** Which of its texts is typed here. */
  readonly by: Texts<Own>;
  /** What the form asks of its fields; a logic has them itself. */
  readonly rules?: Pick<Rules<string>, 'wrong' | 'judge'>;
  /** Says what is wrong while it is typed, not only when the form is sent. */
  readonly live?: boolean;
}

const rulesOf = ({ of: form, rules }: Pick<Bound<object>, 'of' | 'rules'>) =>
  rules ?? (form as { readonly rules?: Bound<object>['rules'] }).rules;

function boundTo<Own extends object>({ by, live, ...form }: Bound<Own>) {
  const { of } = form;
  const rules = rulesOf(form);
  const now = (of instanceof Draft ? of.now : of) as Readonly<Record<string, string>> | undefined;
  return {
    value: now?.[by] ?? '',
    onInput: (text: string) => {
      if (of instanceof Draft) of.change({ [by]: text } as unknown as Partial<Own>);
      else Object.assign(of, { [by]: text });
      if (live) rules?.judge(by);
    },
    wrong: rules?.wrong(by),
  };
}

/** Ties a field to a text of the logic, and to the rule of the same name: `<Field {...bound(logic, 'email')} hint={…} />`. */
export function bound<Own extends object>(
  of: Form<Own>,
  by: Texts<Own>,
): Pick<FieldProps, 'value' | 'onInput' | 'wrong'> {
  const { wrong, ...field } = boundTo<Own>({ of, by });
  return { ...field, wrong: !!wrong };
}

interface FieldRowProps<Own extends object>
  extends Bound<Own>, Omit<FieldProps, 'value' | 'onInput' | 'wrong'> {
  readonly name?: ComponentChildren;
  /** Says how to fill it in. */
  readonly advice?: string;
  /** Stands beside the name; the field then has a line of its own below. So has a large one, and one of several lines. */
  readonly children?: ComponentChildren;
}

/** A row of a form that is typed into: its name, the field, and what is wrong with it. */
export function FieldRow<Own extends object>(props: FieldRowProps<Own>) {
  const { of, by, rules, live, name, advice, children, ...look } = props;
  const { wrong, ...field } = boundTo<Own>({ of, by, rules, live });
  const isBelow = children !== undefined || look.large || (look.lines ?? 1) > 1;
  const view = (
    <Field
      look={isBelow && !look.large ? 'box' : 'bare'}
      align={isBelow || !name ? 'start' : 'end'}
      label={typeof name === 'string' ? name : undefined}
      {...look}
      {...field}
      wrong={!!wrong}
    />
  );
  return (
    <FormRow name={name} advice={advice} wrong={wrong} below={isBelow ? view : undefined}>
      {isBelow ? children : view}
    </FormRow>
  );
}
