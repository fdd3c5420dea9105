import {
  addTicket,
  getTicketTypes,
  type TicketType,
  type TicketTypeGroup,
  type TicketTypes,
} from '#/api/help';
import { t } from '#/base/i18n';
import type { Infer } from '#/base/record';
import { currentBrand } from '#/base/settings';
import { open, PageLogic } from '#/navigation';
import { action, type LoadOptions, Resource, state, Validator } from '#/state';
import { showAnswer, showConfirm, toast } from '#/ui';
import { chooseTicketType } from './choose_ticket_type';
import type { TicketParams } from './params';
import { ticketList } from './routes';
import { ticketFiles } from './ticket_files';
import {
  isSameTicketType,
  SETTLEMENT,
  SHOP_REPORT,
  type TicketFormSpec,
  ticketFormSpec,
  ticketKey,
} from './ticket_forms';

type Params = Infer<typeof TicketParams>;

/**
 * A ticket that the user is writing. If the user selects another type, a new draft is created. So an upload that was
 * started for the old draft can't change the new one.
 */
export class TicketDraft {
  @state accessor title = '';
  @state accessor description = '';
  @state accessor shopId = '';
  @state accessor reason = '';
  /** The answers to the questions of the type, in the same order: 1 is yes, anything else is no. */
  @state accessor answers: readonly number[] = [];
  readonly spec;
  readonly files;
  /** The title that the form starts with. */
  readonly begunTitle: string;
  /** The texts that the description starts with: the text from the arguments, and the template of the type. */
  private openings: readonly string[] = [];
  private before: readonly TicketDraft[] = [];

  constructor(
    readonly type?: TicketType,
    params?: Params,
  ) {
    const spec = (this.spec = ticketFormSpec(type));
    this.files = ticketFiles(type?.name ?? '', spec.attachments);
    if (spec.title === 'editable') this.title = spec.customTitle ?? '';
    const content = params?.content ?? '';
    if (spec.description) this.openings = [content, spec.customDesc || type?.mb || ''].filter(Boolean);
    this.description = this.openings.join('\n');
    this.answers = (type?.isbd ?? []).map(({ mr }) => mr);
    if (params) this.fill(params);
    this.begunTitle = this.title;
  }

  /**
   * The part of the description that the user has typed. If the user has edited a default text, the edited text also
   * counts as typed.
   */
  get typedDescription(): string {
    const without = (text: string, opening: string) => text.replace(`\n${opening}\n`, () => '\n');
    return this.openings.reduce(without, `\n${this.description}\n`).slice(1, -1);
  }

  /**
   * Takes over what the user has typed before they selected this ticket type. Each field comes from the latest draft
   * that has this field, because some types have fewer fields.
   */
  keep(last: TicketDraft): void {
    this.before = [last, ...last.before];
    const typed = (isAsked: (spec: TicketFormSpec) => unknown) =>
      isAsked(this.spec) ? this.before.find(({ spec }) => isAsked(spec)) : undefined;

    const titled = typed(({ title }) => title === 'editable');
    if (titled && titled.title !== titled.begunTitle) this.title = titled.title || this.title;
    this.reason = typed(({ showReason }) => showReason)?.reason ?? '';
    this.shopId = typed(({ showShopId }) => showShopId)?.shopId ?? this.shopId;
    const described = typed(({ description }) => description);
    if (!described?.typedDescription) return;
    // A starting text that the user has edited or deleted in the earlier draft isn't added again.
    const { description, openings, typedDescription } = described;
    const wanted = this.openings.filter((each) => !openings.includes(each) || description.includes(each));
    this.description = [typedDescription, ...wanted].join('\n');
  }

  /** Fills in the values that the page was opened with. */
  private fill({ title, content = '', dpid = '', jsd = '' }: Params): void {
    // `title` can be just the name of the ticket type. Any other text becomes the title of the ticket.
    const isOther = !this.type || !isSameTicketType(this.type.name, title);
    if (isOther && this.spec.title === 'editable') this.title = title;
    const key = ticketKey(this.type?.name ?? '');
    if (key === SHOP_REPORT) this.shopId = dpid.trim();
    if (key !== SETTLEMENT) return;
    const numbers = jsd.trim() || content.split(/[:：]/).at(-1)!.trim();
    if (!numbers) return;
    this.title = `${this.type!.name}[${numbers}]`;
    this.openings = [numbers];
    this.description = numbers;
  }

  readonly rules = new Validator({
    type: () => !this.type && t('请选择工单类型！'),
    title: () => this.spec.title === 'editable' && !this.title.trim() && t('请输入工单标题！'),
    description: () =>
      this.spec.description === 'needed' && !this.description.trim() && t('请详细描述您遇到的问题'),
    files: () => this.spec.needsAttachment && this.files.all.length === 0 && t('请您按照要求上传申诉材料！'),
    shopId: () => this.spec.showShopId && !this.shopId.trim() && t('请输入店铺ID'),
    reason: () => this.spec.showReason && !this.reason.trim() && t('请输入您的原因'),
  });

  /** The title that is sent. If the user has typed none, it is the default title or the name of the type. */
  get sentTitle(): string {
    return this.title.trim() || this.spec.customTitle || (this.type?.name ?? '');
  }
  get sentText(): string {
    const named = (name: string, value: string) => (value.trim() ? `${name}:${value.trim()}` : '');
    const questions = (this.type?.isbd ?? []).map(
      ({ mc }, at) => `${mc}:${this.answers[at] === 1 ? t('是') : t('否')}`,
    );
    const lines = [
      named(t('店铺ID'), this.shopId),
      ...questions,
      named(t('原因'), this.reason),
      this.description.trim(),
    ];
    return lines.filter(Boolean).join('\n');
  }
  get extras(): Readonly<Record<string, string>> {
    const answers = this.answers.map((answer, at) => [`mc${at}`, String(answer)]);
    const dpid = this.shopId.trim();
    return { ...Object.fromEntries(answers), ...(dpid && { dpid }) };
  }
}

export class TicketAddLogic extends PageLogic<Params | undefined> {
  readonly types = new Resource({ load: (options) => this.load(options) });
  @state accessor draft = new TicketDraft();
  /** The values that the page was opened with. They fill in only one ticket, and only if its type is `givenFor`. */
  private given = this.args;
  private givenFor: TicketType | undefined;

  private async load(options: LoadOptions): Promise<TicketTypes> {
    const all = await getTicketTypes.with(options)();
    const types = currentBrand() === 'sorvi' ? { ...all, groups: all.groups.flatMap(offered) } : all;
    const { given } = this;
    if (given) {
      const known = types.groups.flatMap(({ subCategories }) => subCategories);
      const find = (title: string) => known.find(({ name }) => isSameTicketType(name, title));
      this.givenFor = find(given.title) ?? find(given.title.split('：')[0]!);
      this.draft = new TicketDraft(this.givenFor, given);
    }
    return types;
  }

  async chooseType(): Promise<void> {
    const { groups = [] } = this.types.value ?? {};
    if (groups.length === 0) return toast(t('工单类型加载中'));
    const type = await this.whileOpen(chooseTicketType)(groups, this.draft.type?.name);
    if (!type || type === this.draft.type) return;
    this.givenFor ??= type;
    const draft = new TicketDraft(type, type === this.givenFor ? this.given : undefined);
    draft.keep(this.draft);
    this.draft = draft;
  }

  @action async submit(): Promise<void> {
    const { draft } = this;
    const wrong = draft.rules.validate();
    if (wrong) return toast(wrong);
    if (!(await this.whileOpen(showConfirm)(questionOf(draft)))) return;
    const reply = await this.whileOpen(addTicket)(
      { lx: draft.type!.name, bt: draft.sentTitle, extras: draft.extras },
      { nr: draft.sentText, fujian: draft.files.paths },
    );
    showAnswer(reply);
    if (reply.code !== 1) return;
    this.given = undefined;
    this.draft = new TicketDraft();
    this.entry.removeFromAddress(); // without this, reloading the browser tab would fill in the sent ticket again
    if (!this.closeSignal.aborted) void this.whileOpen(open)(ticketList);
  }
}

function questionOf({ spec }: TicketDraft): string {
  if (spec.showShopId) return t('确认选中的店铺相关信息均属实，您是否确定提交？');
  return spec.showReason ? t('确认选中的账户相关信息都可验证，您是否确定提交？') : t('您是否确定提交？');
}

/** Ticket types that Sorvi doesn't offer. */
const KORVAN_ONLY = ['申请发票', '资金提现'];
function offered(group: TicketTypeGroup): readonly TicketTypeGroup[] {
  const subCategories = group.subCategories.filter(({ name }) => !KORVAN_ONLY.includes(name));
  return subCategories.length > 0 ? [{ ...group, subCategories }] : [];
}
