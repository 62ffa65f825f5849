/*
 * Holds a reference table as text and has readColumns turn it into values when the module loads.
 * The exported object pairs these values with three lists that give the order of locations,
 * temperatures and sizes. The keys have to agree: each location in the list is also a key of the
 * values, and each size is written just as in the first column of the rows, asterisks included.
 */
import { type ReferenceValues, readColumns } from './reference-table';

/**
 * Names the figures of a row from left to right, so its order must match the text. In the raceway
 * row for size 8, 40 belongs to 60°C, 50 to 75°C and 55 to 90°C; swapping two entries would
 * mislabel whole columns in both locations.
 */
const temperatureOrder = ['60°C', '75°C', '90°C'];

/**
 * The allowable ampacity of a copper conductor, by location, temperature rating and size, at 30 °C around it. National
 * Electrical Code 2017. "——" stands where the code gives no value; the asterisks belong to the sizes as it prints them.
 */
export const ampacityTable = {
  conductorLocationOrder: ['Raceway, Cable, Earth', 'Free Air'],
  temperatureOrder,
  sizeOrder:
    '18 16 14** 12** 10** 8 6 4 3 2 1 1/0 2/0 3/0 4/0 250 300 350 400 500 600 700 750 800 900 1000 1250 1500 1750 2000'.split(
      ' ',
    ),
  ampacity: {
    'Raceway, Cable, Earth': readColumns(
      temperatureOrder,
      `
      18      ——   ——   14
      16      ——   ——   18
      14**    15   20   25
      12**    20   25   30
      10**    30   35   40
      8       40   50   55
      6       55   65   75
      4       70   85   95
      3       85  100  115
      2       95  115  130
      1      110  130  145
      1/0    125  150  170
      2/0    145  175  195
      3/0    165  200  225
      4/0    195  230  260
      250    215  255  290
      300    240  285  320
      350    260  310  350
      400    280  335  380
      500    320  380  430
      600    350  420  475
      700    385  460  520
      750    400  475  535
      800    410  490  555
      900    435  520  585
      1000   455  545  615
      1250   495  590  665
      1500   525  625  705
      1750   545  650  735
      2000   555  665  750
      `,
    ),
    'Free Air': readColumns(
      temperatureOrder,
      `
      18      ——   ——   18
      16      ——   ——   24
      14**    25   30   35
      12**    30   35   40
      10**    40   50   55
      8       60   70   80
      6       80   95  105
      4      105  125  140
      3      120  145  165
      2      140  170  190
      1      165  195  220
      1/0    195  230  260
      2/0    225  265  300
      3/0    260  310  350
      4/0    300  360  405
      250    340  405  455
      300    375  445  500
      350    420  505  570
      400    455  545  615
      500    515  620  700
      600    575  690  780
      700    630  755  850
      750    655  785  885
      800    680  815  920
      900    730  870  980
      1000   780  935 1055
      1250   890 1065 1200
      1500   980 1175 1325
      1750  1070 1280 1445
      2000  1155 1385 1560
      `,
    ),
  } as ReferenceValues,
};
