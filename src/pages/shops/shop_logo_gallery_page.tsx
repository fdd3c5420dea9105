import { t } from '#/base/i18n';
import { settings } from '#/base/settings';
import { page, PageLogic } from '#/navigation';
import { state } from '#/state';
import { Button, Page, PictureChoice } from '#/ui';

interface ShopLogoGalleryItem {
  readonly id: number;
  readonly url: string;
}

/** The number of all logos. The page shows only `SHOWN` of them at a time. */
const ALL = 81;
const SHOWN = 28;

/** Returns random logos, without duplicates. */
function someLogos(): readonly ShopLogoGalleryItem[] {
  const ids = Array.from({ length: ALL }, (_, i) => ({ id: i + 1, place: Math.random() }));
  return ids
    .toSorted((a, b) => a.place - b.place)
    .slice(0, SHOWN)
    .map(({ id }) => ({ id, url: `${settings.IMAGE_URL}user/style/res/dp_logo/${id}.png` }));
}

class ShopLogoGalleryLogic extends PageLogic<void, ShopLogoGalleryItem> {
  @state accessor logos = someLogos();
  @state accessor chosen: ShopLogoGalleryItem | undefined = undefined;

  refreshBatch(): void {
    this.logos = someLogos();
    this.chosen = undefined;
  }
}

/** Lets the owner of a shop choose one of the ready-made logos. */
export default page(ShopLogoGalleryLogic, function ShopLogoGalleryPage({ logic }) {
  const { logos, chosen } = logic;
  return (
    <Page
      title={t('从图库中选择Logo')}
      bottom={
        <>
          <Button wide variant="plain" onTap={() => logic.refreshBatch()}>
            {t('换一批')}
          </Button>
          <Button wide disabled={!chosen} onTap={() => logic.close(chosen)}>
            {t('确定')}
          </Button>
        </>
      }
    >
      <PictureChoice of={logos} chosen={chosen} onChoose={(logo) => (logic.chosen = logo)} label="Logo" />
    </Page>
  );
});
