import { getCharacterPicture } from '#/api/captcha';
import { addRegistrantTemplate, type CertifiedHolder, getNewTemplateChoices } from '#/api/registrants';
import { isEmail } from '#/base/formats';
import { t } from '#/base/i18n';
import { normalizePhone } from '#/base/input_kinds';
import { currentBrand } from '#/base/settings';
import { registrantTemplatesChanged } from '#/base/topics';
import { webLink } from '#/base/web_links';
import { openInPlaceOf, PageLogic } from '#/navigation';
import { action, reloadIfUnknown, Resource, state, Validator } from '#/state';
import { type Address, askAddress, Consent, ImgCaptchaLogic, showActionSheet, showAnswer, toast } from '#/ui';
import { PlaceAbroad } from '#/views/place_abroad';
import { registrarPlaces } from './registrar_places';
import { registrantTemplateAdd, registrantTemplateDetail, registrantTemplateManage } from './routes';
import { TemplateEmails } from './template_emails';

/** The error if the account has no certified person (`gr`) or company (`qy`). */
const NONE = { gr: '您还没有认证联系人！', qy: '您还没有认证企业！' } as const;

/**
 * Adds a registrant template. The brands differ only in the address: for Korvan it must be in China, for Sorvi it can
 * be in any country.
 */
export class RegistrantTemplateAddLogic extends PageLogic {
  readonly known = new Resource({ load: getNewTemplateChoices });
  readonly emails = new TemplateEmails(this, this.known);
  readonly picture = new ImgCaptchaLogic(getCharacterPicture);
  readonly consent = new Consent(
    () => [{ text: t('《域名模板服务协议》'), url: webLink('domainTemplateServiceLink') }],
    () => t('请先同意《域名模板服务协议》！'),
  );

  @state accessor mbmc = '';
  /** The contact person `gr` is required. The company `qy` is optional. */
  @state accessor gr: CertifiedHolder | undefined = undefined;
  @state accessor qy: CertifiedHolder | undefined = undefined;
  @state accessor dizhi = '';
  /** The area code `dianhua2`, which is only used for Korvan, and the phone number `dianhua3`. */
  @state accessor dianhua2 = '';
  @state accessor dianhua3 = '';
  @state accessor re_yzm = '';

  /** The place of the registrant: `abroad` for Sorvi, `home` for Korvan. */
  readonly abroad = currentBrand() === 'sorvi' ? new PlaceAbroad(this) : undefined;
  @state accessor home: Address | undefined = undefined;
  @state accessor youbian = '';

  readonly rules = new Validator({
    mbmc: () => {
      const { length } = Array.from(this.mbmc.trim());
      return (length < 3 || length > 50) && t('模板名称长度为3-50个字符！');
    },
    gr: () => !this.gr && t('联系人不能为空！'),
    email: () => !isEmail(this.emails.chosen.trim()) && t('邮箱格式不正确！'),
    place: () => (this.abroad ? this.abroad.missing : !this.home && t('所在地区不能为空！')),
    youbian: () => this.abroad && !this.youbian.trim() && t('请输入邮政编码'),
    dizhi: () => !this.dizhi.trim() && t('详细地址不能为空！'),
    dianhua2: () => !this.abroad && !this.dianhua2.trim() && t('区号不能为空！'),
    dianhua3: () => !this.dianhua3.trim() && t('号码不能为空！'),
    re_yzm: () => !this.re_yzm.trim() && t('验证码不能为空！'),
  });

  @action async choose(kind: keyof typeof NONE): Promise<void> {
    // If the account has no certified person or company, asks the server again: the user may have added one in the
    // meantime.
    const { [kind]: holders } = await this.known.getOrLoad((known) => known[kind].length > 0);
    if (holders.length === 0) return toast(t(NONE[kind]));
    const choices = holders.map((holder) => ({
      value: holder.id,
      label: holder.name,
      disabled: holder.sfz_isdq === 1 || holder.qy_isdq === 1,
      note: t('已过期'),
    }));
    const id = await this.whileOpen(showActionSheet)(choices, { chosen: this[kind]?.id });
    if (id !== undefined) this[kind] = holders.find((holder) => holder.id === id);
  }

  /** Lets the user select a district of China. */
  @action async choosePlace(): Promise<void> {
    const places = await registrarPlaces.tryLoad();
    const home = await this.whileOpen(askAddress)(places);
    if (!home) return;
    this.home = home;
    // In `places`, the `areaid` of a district is its postcode. If `places` couldn't be loaded, the user has selected
    // from the app's own list of districts. There, `areaid` isn't a postcode, so the postcode stays empty.
    this.youbian = (places && home.district?.areaid) ?? '';
  }

  @action async submit(): Promise<void> {
    const wrong = this.rules.validate() ?? this.consent.missing;
    if (wrong) return toast(wrong);
    const news = () => registrantTemplatesChanged.publish();
    try {
      showAnswer(await reloadIfUnknown(this.send(), news));
    } catch (error) {
      // Each captcha can be used only once.
      if (!this.closeSignal.aborted) await this.picture.renew();
      throw error;
    }
    news();
    if (!this.closeSignal.aborted)
      this.whileOpen(openInPlaceOf)(
        [registrantTemplateManage, registrantTemplateDetail, registrantTemplateAdd],
        registrantTemplateManage,
      );
  }

  private send() {
    const { abroad, home, youbian, dianhua2 } = this;
    const code = abroad?.country?.p ?? '';
    // The number can begin with the country code. It is removed only now, because the user may have selected the
    // country after typing the number.
    const dianhua3 = normalizePhone(this.dianhua3, code && `+${code}`);
    return this.whileOpen(addRegistrantTemplate)({
      mbmc: this.mbmc.trim(),
      gsid: this.qy?.id ?? '',
      lxrid: this.gr!.id,
      email: this.emails.chosen,
      ...(abroad?.sent ?? {
        sheng: home!.province.province,
        shi: home!.city?.city ?? '',
        area: home!.district?.area,
      }),
      youbian,
      phone: abroad ? [code === '86' ? '' : code, '', dianhua3] : ['', dianhua2, dianhua3],
      re_yzm: this.re_yzm,
      address: this.dizhi,
    });
  }
}
