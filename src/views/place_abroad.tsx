import { countryAreaJson, type CountryAreaModel } from '#/api/registrants';
import { t } from '#/base/texts';
import { action, derived, Loaded, state } from '#/state';
import { askWheel, Field, FormRow, Text } from '#/ui';

/** What each step is called, and how it is asked for. */
const STEPS = {
  country: { name: '国家地区', choose: '请选择国家地区', type: '' },
  province: { name: '省份', choose: '请选择省份', type: '请输入省份' },
  city: { name: '市区', choose: '请选择市区', type: '请输入市区' },
} as const;
type Step = keyof typeof STEPS;

/**
 * Where somebody lives in any country: chosen from the server's tree as far as that reaches, and typed from there on. A
 * field of a form's logic, and one of its `Rules`.
 */
export class PlaceAbroad {
  readonly countries = new Loaded({ load: countryAreaJson });
  @state accessor country: CountryAreaModel | undefined = undefined;
  @state private accessor province: CountryAreaModel | undefined = undefined;
  @state private accessor city: CountryAreaModel | undefined = undefined;
  @state accessor typed: { readonly province: string; readonly city: string } = { province: '', city: '' };

  /** What can be chosen; nothing where the user types. */
  choicesOf(step: Step): readonly CountryAreaModel[] {
    if (step === 'country') return this.countries.value ?? [];
    return (step === 'province' ? this.country?.s : this.province?.s) ?? [];
  }
  textOf(step: Exclude<Step, 'country'>): string {
    return this.choicesOf(step).length > 0 ? (this[step]?.v ?? '') : this.typed[step];
  }

  /** By the names of the server's fields: the code of the country, then two names. */
  @derived get sent() {
    return { guojia: this.country?.c ?? '', sheng: this.textOf('province'), shi: this.textOf('city') };
  }
  /** Says what is still to be chosen or typed. */
  @derived get missing(): string | undefined {
    if (!this.country) return t(STEPS.country.choose);
    const step = (['province', 'city'] as const).find((each) => !this.textOf(each).trim());
    return step && t(this.choicesOf(step).length > 0 ? STEPS[step].choose : STEPS[step].type);
  }

  @action async choose(step: Step): Promise<void> {
    if (step === 'country' && !this.countries.value) await this.countries.pull();
    const choices = this.choicesOf(step);
    if (choices.length === 0) return;
    const chosen = await askWheel(choices, {
      title: t(STEPS[step].choose),
      chosen: this[step],
      text: ({ v }) => v,
    });
    if (chosen) this.take(step, chosen);
  }

  /** What lies within it begins anew, with the first that there is. */
  private take(step: Step, chosen: CountryAreaModel): void {
    if (step === 'country') [this.country, this.province] = [chosen, chosen.s[0]];
    if (step === 'province') this.province = chosen;
    this.city = step === 'city' ? chosen : this.province?.s[0];
    if (step !== 'city') this.typed = { province: step === 'country' ? '' : this.typed.province, city: '' };
  }
}

interface PlaceAbroadRowsProps {
  readonly of: PlaceAbroad;
  /** What a check has found missing. */
  readonly wrong?: string;
}

/** The rows of a form in which it is chosen. */
export const PlaceAbroadRows = ({ of: place, wrong }: PlaceAbroadRowsProps) => (
  <>
    <FormRow name={t(STEPS.country.name)} onTap={() => place.choose('country')} wrong={wrong}>
      {place.country?.v ?? <Text tone="hint">{t(STEPS.country.choose)}</Text>}
    </FormRow>
    {place.country &&
      (['province', 'city'] as const).map((step) =>
        place.choicesOf(step).length > 0 ? (
          <FormRow key={step} name={t(STEPS[step].name)} onTap={() => place.choose(step)}>
            {place.textOf(step)}
          </FormRow>
        ) : (
          <FormRow key={step} name={t(STEPS[step].name)}>
            <Field
              look="bare"
              align="end"
              value={place.typed[step]}
              onInput={(text) => (place.typed = { ...place.typed, [step]: text })}
              hint={t(STEPS[step].type)}
            />
          </FormRow>
        ),
      )}
  </>
);
