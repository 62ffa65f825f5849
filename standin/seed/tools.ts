import { drawingOf } from '../features/product-images';
import type { Org } from '../org';
import type { Store } from '../store';
import { inDays, pastDay } from './days';

/** Maker, number, description, drawing, and the service that the tool needs. */
const kinds: [string, string, string, string, string?][] = [
  ['BRK', 'B-2100', 'Hand bender, 3/4 in EMT', 'bender'],
  ['BRK', 'B-8800', 'Power bender, 1/2 to 2 in, with shoes and cart', 'bender', 'Check the hydraulics'],
  ['HLM', 'C-750', 'Battery cable cutter, up to 750 kcmil copper', 'pliers', 'Grease the head'],
  ['HLM', 'CR-12', 'Hydraulic crimper, 12 ton, with die set', 'pliers', 'Calibration'],
  ['OSL', 'D-18', 'Hammer drill, 18 V, two batteries', 'bit'],
  ['OSL', 'FT-240', 'Fish tape, 240 ft fiberglass', 'fish-tape'],
  ['TRM', 'IR-5', 'Insulation tester, 5 kV', 'meter', 'Calibration'],
  ['TRM', 'MM-87', 'True RMS multimeter with leads', 'meter', 'Calibration'],
  ['VND', 'SD-VDE', 'Insulated screwdriver set, 1000 V', 'screwdriver'],
  ['VND', 'W-3', 'Knockout punch driver, 1/2 to 4 in', 'bit', 'Check the hydraulics'],
];

/** The first holds most of the tools. */
const names = [
  ...['Main Tool Crib', 'Harbor Lofts', 'Riverside Clinic', 'Truck 1', 'Truck 2', 'Truck 3', 'Truck 4', 'Truck 5'],
  ...['Bending Shop', 'Cable Pulling', 'Calibration Bench', 'Fiber and Data', 'Fire Alarm Crew', 'Generators'],
  ...['High Voltage', 'Ladders and Lifts', 'Lighting Retrofit', 'Night Shift', 'Prefab Table A', 'Prefab Table B'],
  ...['Rental Returns', 'Rope Access', 'Service Calls', 'Solar Crew', 'Switchgear Testing', 'Temporary Power'],
  ...['Training Room', 'Underground', 'Warehouse', 'Old Yard (closed)'],
];
const CRIB = 1200;

/** What nothing is known of yet. */
export const newTool = {
  Is_Available__c: true,
  Under_Maintenance__c: false,
  Checked_Out_By__c: null,
  Checked_Out_On__c: null,
  Checked_In_On__c: null,
  Return_Due__c: null,
  Maintenance_Out_On__c: null,
  Maintenance_In_On__c: null,
  Maintenance_Notes__c: null,
  Tool_Image__c: null,
};

export function seedTools({ store }: Org): void {
  for (const [at, account] of store.find('PC_Customer_Account__c', (each) => each.Is_Vmi_Enabled__c).entries())
    for (const [index, Name] of names.slice(0, at ? 3 : undefined).entries()) {
      const catalog = store.insert('Tool_Catalog__c', {
        PC_Customer_Account__c: account.Id,
        Name,
        Is_Active__c: !Name.endsWith('(closed)'),
        Reminder__c: index % 3 === 0,
        Customer_Emails__c: index % 3 ? null : 'toolcrib@fenwright.example',
      });
      const first = 10_000 + at * 10_000 + (index ? CRIB + index * 10 : 0);
      const count = index === 0 && at === 0 ? CRIB : index % 7;
      addTools(store, account.Id, catalog.Id, first, count);
    }
}

/** In the order of their catalog numbers. Of the crib's tools the last three are out; of others, some. */
function addTools(store: Store, account: string, catalog: string, first: number, count: number): void {
  const isCrib = count === CRIB;
  for (let at = 0; at < count; at++) {
    const [maker, number, description, drawing, service] = kinds[Math.floor((at * kinds.length) / count)];
    const isOut = isCrib ? at >= count - 3 : at === 1;
    const isInService = !isCrib && at === 3;
    // Of some, only the number is known.
    const isBare = at % 400 === 1;
    const tool = store.insert('Tool__c', {
      ...newTool,
      PC_Customer_Account__c: account,
      Tool_Catalog__c: catalog,
      Manufacturer_Code__c: isBare ? null : maker,
      Catalog_Number__c: isBare ? null : number,
      Asset_Number__c: `T${first + at}`,
      Description__c: isBare ? null : description,
      Bin_Location__c: isBare ? null : `${'ABCDEF'[at % 6]}-${1 + (at % 20)}`,
      Maintenance_Type__c: service ?? null,
      Maintenance_Due__c: service ? inDays(20 + (at % 200)) : null,
      Last_Service__c: service ? pastDay(30 + (at % 300)) : null,
      Maintenance_Reminder__c: !!service,
      Is_Active__c: at % 40 !== 7,
      Is_Available__c: !isOut && !isInService,
      Under_Maintenance__c: isInService,
      ...(isOut && { Checked_Out_By__c: 'Theo Brandt', Checked_Out_On__c: pastDay(9), Return_Due__c: pastDay(2) }),
      ...(isInService && {
        Maintenance_Out_On__c: pastDay(4),
        Maintenance_Notes__c: 'Trigger sticks',
        Return_Due__c: inDays(6),
      }),
    });
    if (at % 2) continue;
    const picture = store.insert('Tool_Image__c', {
      PC_Customer_Account__c: account,
      Tool__c: tool.Id,
      Content_Type__c: 'image/svg+xml',
      Content__c: pictureOf(drawing),
    });
    store.update('Tool__c', tool.Id, { Tool_Image__c: picture.Id });
  }
}

const pictures = new Map<string, string>();
function pictureOf(drawing: string): string {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 200" width="400" height="400">${drawingOf(drawing)}</svg>`;
  if (!pictures.has(drawing)) pictures.set(drawing, Buffer.from(svg).toString('base64'));
  return pictures.get(drawing)!;
}
