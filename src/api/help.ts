import { formatDate } from '#/base/dates';
import { choicesByLabel, entries, type Infer, int, type JsonObject, list, record, text } from '#/base/record';
import { FIELDS } from '#/base/wire_names';
import type { PickedFile } from '#/platform/host';
import type { Pagination } from '#/state/page_loader';
import { call, fileField, indexedFields } from './call';
import { answerWith, dataOf, pageOf, ServerAnswer } from './replies';

// --- Open a ticket ---

/** A yes/no question `mc`. The default answer is yes if `mr` is 1. */
export const TicketQuestion = record({ mc: text, mr: int });

/** Decodes the line breaks, which the server sends as `&#10;`, sometimes without the ";". */
const template = (value: unknown): string => text(value).replace(/&#10(?!\d);?/g, '\n');

/** A type of ticket: title `bt`, template `mb` for the message, and questions `isbd`. */
export const TicketType = record({ name: text, bt: text, mb: template, isbd: list(TicketQuestion) });
export type TicketType = Infer<typeof TicketType>;

export interface TicketTypeGroup {
  readonly name: string;
  readonly subCategories: readonly TicketType[];
}

export interface TicketTypes {
  readonly groups: readonly TicketTypeGroup[];
  /** The address of the form for an appeal against a settlement. */
  readonly jsd_bccl_doc: string;
}

/**
 * Reads a map as a list of pairs: a name, and the value that belongs to it. The names are those of ticket groups or
 * ticket types.
 */
const named = entries({ parse: (source: JsonObject) => source });

export const getTicketTypes = call('user_main/get_wtlx', {
  reply: (json): TicketTypes => ({
    groups: named(json.data).map(([group, types]) => ({
      name: group,
      subCategories: named(types).map(([name, type]) => TicketType.parse({ ...type, name })),
    })),
    jsd_bccl_doc: text(json.jsd_bccl_doc),
  }),
});

/** The text `nr` of a message, and the paths of its attachments `fujian`, as `uploadTicketFile` returns them. */
export interface TicketMessage {
  readonly nr: string;
  readonly fujian: readonly string[];
}

const attached = (places: readonly string[]): JsonObject =>
  indexedFields(
    'fujian',
    places.filter((place) => place !== ''),
  );

/** The name `lx` of the ticket's type, the title `bt`, and the fields that only this type has. */
export interface TicketSubject {
  readonly lx: string;
  readonly bt: string;
  readonly extras: JsonObject;
}

export const addTicket = call('user_main/wt_add_x', {
  onlyCode1: true,
  returnRefusal: true,
  idempotencyKey: ['lx', 'bt'],
  fields: ({ lx, bt, extras }: TicketSubject, { nr, fujian }: TicketMessage) => ({
    nr,
    lx: lx || undefined,
    bt: bt || undefined,
    wtup: '',
    ...extras,
    ...attached(fujian),
  }),
});

/** Uploads an attachment, and returns its path as `data`. `lx` is the name of the ticket's type. */
export const uploadTicketFile = call('user_main/wt_up', {
  loading: '',
  canRetry: true,
  fields: (file: PickedFile, lx: string, keepsName = false) => ({
    ...(keepsName ? { wtup: file } : fileField('wtup', file)),
    [FIELDS.fileName]: file.name,
    lx: lx || undefined,
  }),
  reply: answerWith(text).parse,
});

// --- The user's tickets ---

/** A ticket with the title `bt` and the type `lx`, last changed at `gxsj`. */
export const Ticket = record({
  jiaji: text,
  lx: text,
  jiamitxt: text,
  uid: text,
  gxcs: text,
  bt: text,
  zt_txt: text,
  jiaji_txt: text,
  sj: text,
  gxsj: text,
  /** 0: the ticket is protected. To read it, the user first has to lift the account protection. */
  jiami: int,
  /** The state, from "0" to "4". In the states "3" and "4", the ticket is closed and can be deleted. */
  zt: text,
  id: text,
});
export type Ticket = Infer<typeof Ticket>;

/** The options of the ticket filter: states and types. */
export const TicketChoices = record({ zt: choicesByLabel, lx: choicesByLabel });

export const getTicketChoices = call('user_main/v_wtlist_mb', {
  reply: dataOf(TicketChoices),
});

/** Without `from`, the period has no start. Without `to`, the period has no end. */
export interface TicketQuery {
  readonly words: string;
  readonly zt: string;
  readonly lx: string;
  readonly from?: Date;
  readonly to?: Date;
}

export const getTickets = call('user_main/wt_list_x', {
  fields: (paging: Pagination, { words, zt, lx, from, to }: TicketQuery) => ({
    ...paging,
    sou: words,
    zt,
    lx,
    sjfw: from || to ? [from, to].map((day) => (day ? formatDate(day) : '')).join('_') : '',
  }),
  reply: pageOf(Ticket),
});

/** A message in a ticket: text `nr`, which contains HTML, and the name `fj` of the attachment. */
export const TicketEntry = record({
  nr: text,
  fj: text,
  sj: text,
  /** "1" if the account protection was lifted when the message was written. */
  jie: text,
  /** The author of the message. "0": the user. Any other value: the customer service. */
  lx: text,
});
export type TicketEntry = Infer<typeof TicketEntry>;

export const TicketDetail = record({
  jiamitxt: text,
  bt: text,
  zt_txt: text,
  sj: text,
  gxsj: text,
  jiami: int,
  zt: text,
  /** 1 if the user can close the ticket. */
  gb: int,
  lx: text,
  list: list(TicketEntry),
  uidx: text,
  /** How often the user has sent a reminder to the customer service. */
  cdcs: text,
});

const ofTicket = (id: string) => ({ id });

export const getTicketDetail = call('user_main/wt_xq_x', {
  fields: ofTicket,
  reply: dataOf(TicketDetail),
});

export const answerTicket = call('user_main/wt_hf_x', {
  onlyCode1: true,
  idempotencyKey: ['id', 'nr'],
  fields: (id: string, { nr, fujian }: TicketMessage) => ({ nr, id, wtup: '', ...attached(fujian) }),
});

export const closeTicket = call('user_main/wt_hf_x', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  fields: (id: string) => ({ id, czlx: '关闭工单' }),
});

export const reviewTicket = call('user_main/wt_ping', {
  idempotencyKey: 'repeatable',
  fields: (id: string, pf: string, py: string) => ({ pf, id, py }),
});

/** Allows the customer service to act on the account if `zt` is "1". Any other value refuses the permission. */
export const letServiceAct = call('user_zh/set_kfsq_x', {
  idempotencyKey: 'repeatable',
  fields: (id: string, zt: string) => ({ id, zt }),
});

export const urgeTicket = call('user_main/wt_cui', { idempotencyKey: 'repeatable', fields: ofTicket });

/**
 * Protects the ticket, or removes its protection. The request contains the current value of `jiami`, and the server
 * switches to the other value.
 */
export const toggleTicketSecrecy = call('user_main/wt_jiami', {
  idempotencyKey: 'repeatable',
  fields: ({ id, jiami }: Pick<Ticket, 'id' | 'jiami'>) => ({ id, jiami: String(jiami) }),
});

export const deleteTicket = call('user_main/wt_shanchu', {
  onlyCode1: true,
  idempotencyKey: 'repeatable',
  fields: ofTicket,
  reply: ServerAnswer.parse,
});
