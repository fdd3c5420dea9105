import { page, PageLogic, toWeb } from '#/navigation';

class GoldDiscountsLogic extends PageLogic {
  override opened(): void {
    void this.own(toWeb)('user/#/agent_3');
    this.close();
  }
}

/** The discounts of gold members are explained on the registrar's web site. */
export default page(GoldDiscountsLogic, function GoldDiscountsPage() {
  return null;
});
