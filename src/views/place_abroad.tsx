import { CountryArea, getCountries } from '#/api/registrants';
import { t, tServer } from '#/base/i18n';
import { type PageScope, whileOpen } from '#/navigation';
import { action, derived, Resource, state } from '#/state';
import { Field, FormRow, showPicker, Text, toast } from '#/ui';

interface Step {
  readonly name: string;
  readonly choose: string;
  /** The title of the list in which the user selects the place. By default it is the same text as `choose`. */
  readonly title?: string;
  readonly type: string;
}

/**
 * The steps in which the user enters a place: the country, the province and the city. Each step has a name and the
 * texts that ask the user for the value.
 */
const STEPS: readonly Step[] = [
  { name: '国家地区', choose: '请选择国家地区', type: '' },
  { name: '省份', choose: '请选择省份', type: '请输入省份' },
  { name: '市区', choose: '请选择市区', type: '请输入市区' },
];
/** The steps for the location of a bank. */
export const BANK_STEPS: typeof STEPS = [
  { name: '国家地区', choose: '请选择国家或地区', type: '' },
  { name: '省份', choose: '请选择省份', title: '请选择开户行省份', type: '请输入省份' },
  { name: '市区', choose: '请选择城市', title: '请选择开户行城市', type: '请输入市区' },
];

/**
 * Returns a place and the first place on each level below. For a country, these are its first province and the first
 * city of this province.
 */
const withFirst = (place: CountryArea): readonly CountryArea[] =>
  place.s[0] ? [place, ...withFirst(place.s[0])] : [place];

/**
 * A place in any country: country, province and city. The user selects each from the server's list, or types it if the
 * server has no list for it. Store the place in a field of the form's logic. A `Validator` can validate it.
 */
export class PlaceAbroad {
  private readonly countries = new Resource({ load: getCountries });
  /** The selected places, one for each step. */
  @state private accessor chosen: readonly CountryArea[] = [];
  /** The typed texts, for steps without a list of places. */
  @state private accessor typed: readonly string[] = [];

  constructor(
    readonly page: PageScope,
    readonly steps = STEPS,
  ) {}

  get country(): CountryArea | undefined {
    return this.chosen[0];
  }
  textAt(step: number): string {
    return this.chosen[step]?.v ?? this.typed[step] ?? '';
  }
  isTyped(step: number): boolean {
    return step > 0 && !this.chosen[step];
  }

  /** The values for the server, by the names of its fields: the country code, the province and the city. */
  @derived get sent() {
    return { guojia: this.country?.c ?? '', sheng: this.textAt(1), shi: this.textAt(2) };
  }
  /** The index of the first step without a value, or -1. */
  @derived get open(): number {
    return this.steps.findIndex((_, step) => !this.textAt(step).trim());
  }
  /** The error message for the first step without a value. Undefined if no value is missing. */
  get missing(): string | undefined {
    const step = this.steps[this.open];
    return step && t(this.isTyped(this.open) ? step.type : step.choose);
  }

  /** Starts with a saved place, which consists of the country code, the province and the city. */
  async begin({ guojia, sheng, shi }: PlaceAbroad['sent']): Promise<void> {
    await this.countries.refreshIfIdle();
    const unknown = CountryArea.parse({ c: guojia, v: guojia });
    const country = this.countries.value?.find(({ c }) => c === guojia) ?? unknown;
    const province = country.s.find(({ v }) => v === sheng);
    const city = province?.s.find(({ v }) => v === shi);
    this.chosen = [country, province, city].filter((place) => place !== undefined);
    this.typed = ['', sheng, shi];
  }

  type(step: number, text: string): void {
    this.typed = this.steps.map((_, at) => (at === step ? text : (this.typed[at] ?? '')));
  }

  /** Lets the user select the place of a step. Another place resets all steps after it. */
  @action async choose(step: number): Promise<void> {
    const places =
      step === 0 ? await this.countries.getOrLoad((known) => known.length > 0) : this.chosen[step - 1]?.s;
    if (step === 0 && places?.length === 0) return toast(t('暂无国家或地区数据'));
    if (!places?.length) return;
    const { choose, title: words = choose } = this.steps[step]!;
    const title = t(words);
    const place = await whileOpen(this.page, showPicker)(places, {
      title,
      chosen: this.chosen[step],
      text: ({ v }) => tServer(v),
    });
    if (!place || place === this.chosen[step]) return;
    this.chosen = [...this.chosen.slice(0, step), ...withFirst(place)].slice(0, this.steps.length);
    this.typed = this.typed.slice(0, step);
  }
}

interface PlaceAbroadRowsProps {
  readonly of: PlaceAbroad;
  /** The error message of the last check. Shown at the first step without a value. */
  readonly error?: string;
}

/** The form rows for a `PlaceAbroad`. */
export const PlaceAbroadRows = ({ of: place, error }: PlaceAbroadRowsProps) => (
  <>
    {place.steps.slice(0, place.country ? place.steps.length : 1).map(({ name, choose, type }, step) => {
      const row = { label: t(name), error: step === place.open ? error : undefined };
      return place.isTyped(step) ? (
        <FormRow key={name} {...row}>
          <Field
            variant="bare"
            align="end"
            kind="text"
            value={place.textAt(step)}
            onInput={(text) => place.type(step, text)}
            placeholder={t(type)}
          />
        </FormRow>
      ) : (
        <FormRow key={name} {...row} onTap={() => place.choose(step)}>
          {tServer(place.textAt(step)) || <Text tone="hint">{t(choose)}</Text>}
        </FormRow>
      );
    })}
  </>
);
