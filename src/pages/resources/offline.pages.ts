// One module for all of them: a browser that has opened the first page has the others too when the connection is lost.
export { AmpacityInfoPage, ConduitInfoPage } from './calculator/info.pages';
export { ResourcesChartsPage } from './resources-charts/resources-charts.page';
export { ResourcesPage } from './resources/resources.page';
