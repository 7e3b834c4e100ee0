// Who hears of the user's work, and who buys it.

import { translate } from '#base/page/i18n.ts';
import { createWidget } from '../kit/create-widget.ts';
import { chipRow, ctaButton, subLine } from '../kit/markup.ts';
import { datedLabel, formatCount, formatRatio, noFigures, readSummaries } from './figures.ts';
import { figureTiles } from './tiles.ts';

export const createGrowthCard = createWidget({
  async read() {
    const summaries = await readSummaries();
    return {
      figures: summaries && Object.fromEntries(summaries.map((one) => [one.metricId, one])),
    };
  },
  draw({ figures }, { host }) {
    const say = (key: string) => translate(`dashgrid.w.bizGrowth.${key}`);
    if (!figures) return noFigures('bizGrowth');
    const { leads, customers, conversion, followers, reach } = figures;
    if (![leads, customers, conversion].some((figure) => figure?.latest)) {
      return noFigures('bizGrowth', ctaButton(say('connect'), 'open-settings', host.openSettings));
    }
    const audience = Object.entries({ followers, reach }).flatMap(([key, figure]) =>
      figure?.latest
        ? [{ label: datedLabel(`${say(key)} ${formatCount(figure.latest.value)}`, figure.latest) }]
        : [],
    );
    return `
      ${figureTiles([
        [say('leads'), leads, formatCount],
        [say('customers'), customers, formatCount],
        [say('conversion'), conversion, formatRatio],
      ])}
      ${audience.length > 0 ? chipRow(audience) : subLine(say('audienceEmpty'))}`;
  },
  act: (_action, _data, { host }) => host.openSettings('connectors'),
});
