import { useState } from 'preact/hooks';
import { phoneAreaList } from '#/base/phone_areas';
import { flavor } from '#/base/settings';
import { t } from '#/base/texts';
import css from './account_fields.module.css';
import { Button } from './button';
import { Field, type FieldProps } from './field';
import { Menu } from './menu';
import { Picture } from './picture';
import { iconDropDown, iconEyeOff, iconEyeOn } from './pictures';

/** Where most users of the brand are. */
export const ownPhoneArea = (): string => (flavor() === 'koRvan' ? '+86' : '+852');

interface PhoneAreaProps {
  /** An area code such as "+86". */
  readonly value: string;
  readonly onChoose: (code: string) => unknown;
}

/** The area code of a telephone number, to choose another. */
export const PhoneArea = ({ value, onChoose }: PhoneAreaProps) => (
  <Menu
    label={t('区号')}
    choices={phoneAreaList.map(({ code, name }) => ({ value: code, label: `${t(name)} ${code}` }))}
    onChoose={onChoose}
  >
    <span class={css.area}>
      {value}
      <Picture of={iconDropDown} size={12} color="var(--hint)" />
    </span>
  </Menu>
);

interface PhoneFieldProps extends Omit<FieldProps, 'value' | 'onInput' | 'kind' | 'before'> {
  readonly area: string;
  readonly number: string;
  readonly onChange: (area: string, number: string) => unknown;
}

export const PhoneField = ({ area, number, onChange, ...field }: PhoneFieldProps) => (
  <Field
    {...field}
    kind="phone"
    value={number}
    onInput={(typed) => onChange(area, typed)}
    before={<PhoneArea value={area} onChoose={(code) => onChange(code, number)} />}
  />
);

/** Hides what is typed, until the user wants to see it. */
export function PasswordField({ after, ...field }: Omit<FieldProps, 'secret' | 'kind'>) {
  const [shown, setShown] = useState(false);
  const eye = (
    <Button look="bare" label={shown ? t('隐藏密码') : t('显示密码')} onTap={() => setShown(!shown)}>
      <Picture of={shown ? iconEyeOn : iconEyeOff} color="var(--content)" />
    </Button>
  );
  return (
    <Field
      {...field}
      secret={!shown}
      after={
        <>
          {eye}
          {after}
        </>
      }
    />
  );
}
