import { done, refused } from '../reply';
import { type Account, CODE, kept } from '../world';
import type { Endpoint } from './index';

export interface Certification {
  readonly id: number;
  /** The code of the document's kind. */
  readonly kind: string;
  readonly name: string;
  readonly number: string;
  readonly company: string;
  readonly at: number;
  state: 'waiting' | 'approved' | 'refused';
}

export const certificationsOf = kept(({ holder }: Account): Certification[] => {
  const at = Date.now() - 4e10;
  return [
    { id: 1, kind: '1', name: holder, number: '110101199003070011', company: '', at, state: 'approved' },
  ];
});

/** What stands on every picture of a kind. */
const READ: Readonly<Record<string, object>> = {
  sfz: { xm: '欧阳小盒', hm: '110101198802140026' },
  yyzz: { xm: '沙盒网络有限公司', hm: '91110000SANDBOX168' },
  hz: { xm: 'SHA XIAO HE', hm: 'E16816816', isyzsj: 1 },
};
/** The pictures that each kind of document needs. */
const PICTURES: Readonly<Record<string, readonly string[]>> = {
  1: ['sfztu1', 'sfztu2'],
  2: ['sfztu1'],
  3: ['sfztu1', 'sfztu2', 'sfztu3'],
  4: ['sfztu1'],
  5: ['sfztu3'],
};

export const endpoints: Readonly<Record<string, Endpoint>> = {
  'user_main/renzheng_up': (world, { zd = '', ...files }) => {
    if (!files[zd]) return refused('请选择图片');
    const sbxx = READ[zd] ? { code: 1, data: READ[zd] } : { code: 0 };
    return { ...done, data: `upload/${world.newId()}_${files[zd]}`, sbxx };
  },

  'user_main/smrenzheng_sj_sms': () => ({ ...done, msg: '验证码已发送' }),

  'user_main/renzheng_add': (world, form, { account }) => {
    const { zjlx = '', xing = '', ming = '', sfzhm1 = '', gsmc = '', sjhm, code } = form;
    const pictures = PICTURES[zjlx];
    if (!pictures) return refused('请选择证件类型');
    if (pictures.some((name) => !form[name]?.startsWith('upload/'))) return refused('请上传证件照片');
    if (sjhm && code !== CODE) return refused('手机验证码错误');
    const about = { kind: zjlx, name: xing + ming, number: sfzhm1, company: gsmc };
    certificationsOf(account).unshift({ id: world.newId(), ...about, at: Date.now(), state: 'waiting' });
    return { ...done, msg: '提交成功，请等待审核' };
  },
};
