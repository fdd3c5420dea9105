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
import { PageLogic, type PageScope } from '#/navigation';
import { action, type LoadOptions, Resource, state, Validator } from '#/state';
import { showAnswer, showConfirm, toast } from '#/ui';
import { chooseTicketType } from './choose_ticket_type';
import type { TicketParams } from './params';
import { ticketList } from './routes';
import { ticketFiles } from './ticket_files';
import { isSameTicketType, SETTLEMENT, SHOP_REPORT, ticketFormSpec, ticketKey } from './ticket_forms';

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

  constructor(
    page: PageScope,
    readonly type?: TicketType,
    params?: Params,
  ) {
    const spec = (this.spec = ticketFormSpec(type));
    this.files = ticketFiles(page, type?.name ?? '', spec.attachments);
    if (spec.title === 'editable') this.title = spec.customTitle ?? '';
    if (spec.description)
      this.description = [params?.content, spec.customDesc || type?.mb].filter(Boolean).join('\n');
    this.answers = (type?.isbd ?? []).map(({ mr }) => mr);
    if (params) this.fill(params);
  }

  /** Fills in the values that the page was opened with. */
  private fill({ title, dpid = '', jsd }: Params): void {
    // `title` can be just the name of the ticket type. Any other text becomes the title of the ticket.
    const isOther = !this.type || !isSameTicketType(this.type.name, title);
    if (title && isOther && this.spec.title === 'editable') this.title = title;
    const key = ticketKey(this.type?.name ?? '');
    if (key === SHOP_REPORT) this.shopId = dpid.trim();
    if (key !== SETTLEMENT || !jsd) return;
    this.title = `${this.type!.name}[${jsd}]`;
    this.description = jsd;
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
  @state accessor draft = new TicketDraft(this);
  /** The values that the page was opened with. They fill in only one ticket. */
  private given = this.args && withNumbers(this.args);

  private async load(options: LoadOptions): Promise<TicketTypes> {
    const all = await getTicketTypes.with(options)();
    const types = currentBrand() === 'sorvi' ? { ...all, groups: all.groups.flatMap(offered) } : all;
    const { given } = this;
    if (given) {
      const known = types.groups.flatMap(({ subCategories }) => subCategories);
      const find = (title: string) => known.find(({ name }) => isSameTicketType(name, title));
      this.draft = new TicketDraft(this, find(given.title) ?? find(given.title.split('：')[0]!), given);
    }
    return types;
  }

  async chooseType(): Promise<void> {
    const { groups = [] } = this.types.value ?? {};
    if (groups.length === 0) return toast(t('工单类型加载中'));
    const type = await this.whileOpen(chooseTicketType)(groups, this.draft.type?.name);
    if (!type || type.name === this.draft.type?.name) return;
    const { type: last, title, description: content } = this.draft;
    // A new type clears the form. Only the first type keeps the text, because users can write before they select a type.
    const written = last ? { title: '', content: '' } : { title, content };
    this.draft = new TicketDraft(this, type, { ...this.given, ...written });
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
    if (reply.code < 1) return showAnswer({ msg: reply.msg }, t('提交失败，请稍后重试'));
    showAnswer(reply);
    this.given = undefined;
    this.draft = new TicketDraft(this);
    this.entry.removeFromAddress(); // without this, reloading the browser tab would fill in the sent ticket again
    if (!this.closeSignal.aborted) void this.open(ticketList);
  }
}

/** The numbers of an appeal against settlements can also be at the end of the text: "结算单号：168". */
function withNumbers(given: Params): Params {
  const { title, content = '', jsd = '' } = given;
  if (!isSameTicketType(title, SETTLEMENT)) return given;
  return { ...given, jsd: jsd.trim() || content.split(/[:：]/).at(-1)!.trim() };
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
